#include <algorithm>
#include <functional>
#include <map>
#include <set>

#include "atoms/VyreAtom.h"
#include "expressions/ExpressionAttribute.h"
#include "expressions/ExpressionParser.h"
#include "expressions/ExpressionSteps.h"
#include "framework/KivFiling.h"
#include "text/Characters.h"
#include "text/Numbers.h"

using Status = Quarn::ErrorStatus;

// From this version on, the built-in names in the text are filed as atoms.
static constexpr int namesAsAtoms = 564;

// Built-in names of attributes and functions differ in each language of the product. So an expression is filed as a
// list of the atoms of these names, and a text that contains a placeholder instead of each name. User-defined names are
// the same in every language, so they are left in the text.
//
//     Width * 2 + {Pipe length}   →   Pipe length, Width;   [<[VyreAtom(2)]>] * 2 + [<[VyreAtom(1)]>]
namespace {

constexpr std::u16string_view beforeNumber = u"[<[VyreAtom(", behindNumber = u")]>]";

// Returns the atom's name as it is written in an expression: in braces if it contains blanks or operators.
CString writtenNameOf(VyreAtom atom) {
    const CString name = atom.name(true);
    return std::ranges::any_of(name.View(), VyreAttrExpressionLexer::isDelimiter) ? u"{" + name + u"}" : name;
}

// Returns whether a look-up of the atom's name finds this atom again. If several atoms have the same name, the look-up
// finds only one of them.
bool isFoundByName(VyreAtom atom) {
    VyreAtom found;
    return VyreAtom::lookup(atom.name(true), found) && found == atom;
}

// Returns the atoms of the built-in names in an expression, beginning with the longest name. If the expression is just
// a single name, returns none, because such a text is filed unchanged.
std::vector<VyreAtom> builtInNamesIn(VyreAttrExpressionNodeTypesBase& root) {
    std::set<std::uint32_t> ids;
    root.visitOperandsFirst([&](VyreBinaryTreeNode& node) {
        const auto* const name = dynamic_cast<const VyreAttrExpressionATTRID*>(&node);
        if (name && name != &root && !VyreAtom(name->atom).isRuntime()) ids.insert(name->atom);
    });
    std::vector<VyreAtom> atoms(ids.begin(), ids.end());
    std::erase_if(atoms, std::not_fn(isFoundByName));
    std::ranges::stable_sort(atoms, [](VyreAtom a, VyreAtom b) {
        const auto nameA = viewOf(a.name(true)), nameB = viewOf(b.name(true));
        return nameA.size() != nameB.size() ? nameA.size() > nameB.size() : nameA > nameB;
    });
    return atoms;
}

CString withNumbers(std::u16string_view text, const std::vector<VyreAtom>& atoms) {
    std::map<CString, CString> placeholders;
    for (std::uint32_t i = 0; i < atoms.size(); ++i) {
        CString placeholder;
        placeholder.Format(u"%s%u%s", beforeNumber, i + 1, behindNumber);
        placeholders.emplace(writtenNameOf(atoms[i]), placeholder);
    }
    CString result;
    for (std::size_t at = 0, end; at < text.size(); at = end) {
        end = at + 1;
        if (text[at] == u'{')
            end = std::min(text.find(u'}', at), text.size() - 1) + 1;
        else
            while (!VyreAttrExpressionLexer::isDelimiter(text[end - 1]) && end < text.size() &&
                   !VyreAttrExpressionLexer::isDelimiter(text[end]))
                ++end;
        const std::u16string_view token = text.substr(at, end - at);
        // Don't replace a number, even if there is an attribute with this name.
        const bool isNumber = isDigit(text[at]) || text[at] == u'.';
        const auto found = isNumber ? placeholders.end() : placeholders.find(token);
        result += found == placeholders.end() ? token : found->second.View();
    }
    return result;
}

// Replaces each placeholder by the name of its atom. If the name is unknown, the placeholder is left unchanged.
CString withNames(std::u16string_view text, const std::vector<VyreAtom>& atoms) {
    CString result;
    for (std::size_t start; (start = text.find(beforeNumber)) != text.npos;) {
        std::u16string_view rest;
        const std::int64_t number = readInteger(text.substr(start + beforeNumber.size()), 10, &rest);
        const bool isPlaceholder = rest.starts_with(behindNumber) && number > 0 && number <= std::ssize(atoms) &&
                                   *atoms[number - 1].name(true);
        result += text.substr(0, isPlaceholder ? start : text.size() - rest.size());
        if (isPlaceholder) {
            result += writtenNameOf(atoms[number - 1]);
            rest.remove_prefix(behindNumber.size());
        }
        text = rest;
    }
    return result += text;
}

}  // namespace

Status VyreAttributeExpr::dwgOutSource(OxDbDwgFiler* filer, int version) const {
    if (version < namesAsAtoms) return filer->writeText(source_);

    FiledSource filed;
    if (filed_) {
        filed = *filed_;
    } else {
        try {
            filed.atoms = builtInNamesIn(*VyreAttrExpressionParseContext(source_).root());
        } catch (const VyreAttrExpression::ParseException&) {
            // A text that isn't a valid expression is filed as it was typed.
        }
        filed.text = withNumbers(source_, filed.atoms);
    }
    filer->writeUInt32(static_cast<std::uint32_t>(filed.atoms.size()));
    for (const VyreAtom atom : filed.atoms) atom.dwgOut(filer, version);
    return filer->writeText(filed.text);
}

Status VyreAttributeExpr::dwgInSource(OxDbDwgFiler* filer, int version) {
    if (version < namesAsAtoms) return filer->readText(source_);

    std::uint32_t count = 0;
    FiledSource filed;
    auto& atoms = filed.atoms;
    for (Status status = filer->readUInt32(count); !status && count; --count) {
        status = atoms.emplace_back().dwgIn(filer, version);
        // Only built-in names are filed as atoms, so a record with the atom of a user-defined name is damaged. Reject
        // it. Such a name can be very long, and the text can contain its placeholder many times. Replacing them all by
        // the name could use up the memory.
        if (atoms.back().isRuntime()) filer->setFilerStatus(status = Quarn::eFileInternalErr);
    }
    const Status status = filer->readText(filed.text);
    source_ = withNames(filed.text, atoms);
    if (!std::ranges::all_of(atoms, isFoundByName)) filed_ = std::make_shared<FiledSource>(std::move(filed));
    return status;
}

Status VyreAttributeExpr::dwgOut(OxDbDwgFiler* filer, const int& version) const {
    dwgOutSource(filer, version);
    filer->writeUInt32(static_cast<std::uint32_t>(code_.size()));
    if (!code_.empty()) filer->writeBytes(code_.data(), code_.size() * sizeof code_[0]);
    filer->writeDouble(value_);
    return filer->writeUInt32(maxDepth_);
}

Status VyreAttributeExpr::dwgIn(OxDbDwgFiler* filer, const int& version) {
    setSource({});
    value_ = noValue;
    Code code;
    std::uint32_t count = 0, maxDepth = 0;
    dwgInSource(filer, version);
    filer->readUInt32(count);
    if (count > filer->remaining() / sizeof code[0]) filer->setFilerStatus(Quarn::eEndOfFile);
    if (count && !filer->filerStatus()) {
        code.resize(count);
        filer->readBytes(code.data(), count * sizeof code[0]);
    }
    filer->readDouble(value_);
    const Status status = filer->readUInt32(maxDepth);
    setProgram(std::move(code), maxDepth);
    // The program contains the ids of user-defined attributes in the process that wrote the drawing. This process may
    // use other ids, so the text must be compiled again. That is impossible if `filed_` is set, because the text then
    // contains unknown names. Such a program is kept, but never runs.
    if (steps_ && steps_->readsUserAttribute()) {
        if (filed_)
            *steps_ = ExpressionSteps(Code(), 0);
        else
            steps_->textToCompile = source_;
    }
    return status;
}
