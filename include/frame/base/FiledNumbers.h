#pragma once

#include <algorithm>
#include <cstdint>
#include <map>

#include "Utils/NumberedEntries.h"
#include "text/CString.h"

// The numbers that a drawing's file has for ids made at run time.
//
// The same name gets another id in each process. A file has the ids of the process that wrote it, so that whoever files
// one as a plain number finds its name there. Only a file with records of missing modules keeps the numbers that it
// had: these stay as they were read, and may know attributes by their numbers alone.
//
// Records that were copied in from another drawing may have its numbers. So a number without a name means what it meant
// when it was last read with one, mostly in the same record.
class FiledNumbers {
public:
    struct Filed {
        std::uint32_t number() const { return filed; }
        std::uint32_t filed, id;
        CString name;               // filed with the number; empty where it wasn't kept
        std::uint32_t latest = id;  // what it was last read as
    };

    // Null for a number that hasn't been read.
    const Filed* find(std::uint32_t filed) const { return ids_.find(filed); }
    // What it was last read as; 0 then.
    std::uint32_t idOf(std::uint32_t filed) const {
        const Filed* const known = find(filed);
        return known ? known->latest : 0;
    }
    // The first id of a number stays. False when there is one already.
    bool add(std::uint32_t filed, std::uint32_t id, const CString& name = {}) {
        Filed* const known = ids_.find(filed);
        if (known)
            known->latest = id;
        else
            ids_.add(Filed{filed, id, name});
        if (const auto text = inTexts_.find(filed); text != inTexts_.end()) text->second = id;
        return !known;
    }
    // For records of missing modules that are copied from the other's drawing. The first ones bring all its numbers.
    void addFrom(const FiledNumbers& other, bool areFirst) {
        if (areFirst) {
            ids_ = {};
            numbers_ = {};
            indexed_ = lastGiven_ = 0;
        }
        for (const Filed& each : other.ids_)
            if (!find(each.filed)) ids_.add(each);
    }

    // Whether the file that is written keeps the numbers it had.
    bool areKept = true;
    // What to file an id as: itself, or its former number. One that stands for something else in the file gets another.
    std::uint32_t numberOf(std::uint32_t id) {
        const bool isLost = id && !idInText(id);  // texts have it, and nobody knows what for
        if (!areKept) return isLost ? id | given : id;
        for (; indexed_ < ids_.size(); ++indexed_) index(ids_.begin()[indexed_]);
        if (const Number* const known = numbers_.find(id)) return known->filed;
        const Filed* const other = find(id);
        if ((other ? other->id == id : !isLost) || lastGiven_ == mostGiven) return id;
        const std::uint32_t filed = (id & kind) | given | (lastGiven_ + 1);
        add(filed, id);
        return filed;
    }

    // Texts may have numbers whose names come later in the file, or never. They mean nothing else meanwhile, while any
    // other number in a text is an id of this process.
    void noteInText(std::uint32_t filed) { inTexts_.emplace(filed, 0); }
    std::uint32_t idInText(std::uint32_t number) const {
        const auto text = inTexts_.find(number);
        return text == inTexts_.end() ? number : text->second;
    }

private:
    struct Number {
        std::uint32_t number() const { return id; }
        std::uint32_t id, filed;
    };
    void index(const Filed& entry) {
        if (entry.filed & given) lastGiven_ = std::max(lastGiven_, entry.filed & mostGiven);
        // An attribute that has become one of another kind needs a number of that kind.
        const bool isOtherKind = (entry.filed ^ entry.id) & kind;
        if (entry.filed != entry.id && !isOtherKind && !numbers_.find(entry.id))
            numbers_.add(Number{entry.id, entry.filed});
    }

    static constexpr std::uint32_t kind = 0xFF000000;
    // Marks the numbers that are made here. No process has made so many ids, and the bit below has a meaning in files.
    static constexpr std::uint32_t given = 0x00800000, mostGiven = 0x003FFFFF;

    NumberedEntries<Filed> ids_;
    NumberedEntries<Number> numbers_;  // of the first entries in `ids_`: only who writes needs them
    std::size_t indexed_ = 0;
    std::map<std::uint32_t, std::uint32_t> inTexts_;  // and what they stand for: 0 as long as nobody knows
    std::uint32_t lastGiven_ = 0;
};
