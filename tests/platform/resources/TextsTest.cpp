/*
 * Checks the wording of the product's string tables: unique ids, distinct entries in lists, units
 * that can be read after a number, and format strings of a single kind. Most checks read the raw
 * lines through groupsOf, which splits a table at its comments. Phrases in those comments select
 * the groups that a rule applies to, so rewording a comment in a table can switch a check off. The
 * minimum counts at the end of such tests are there to notice that. The check of format strings
 * uses the parsed StringTable instead and fills in each text through KivResMgr.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "resources/KivResMgr.h"
#include "resources/StringTable.h"

// These tests check the strings directly in the tables.
namespace {

struct Line {
    std::uint32_t id;
    std::string text;
};
struct Group {
    std::string comment;
    std::vector<Line> lines;
};

// Returns the strings of a table in groups. Each group follows a comment in the file.
std::vector<Group> groupsOf(const char* module) {
    // Starts with one group without a comment, so that back() is valid and lines before the first
    // comment have a place.
    std::vector<Group> groups(1);
    std::ifstream stream(KivResMgr::folder() / (std::string(module) + ".strings"));
    for (std::string line; std::getline(stream, line);) {
        if (line.empty()) continue;
        if (line[0] == '#') {
            // Only a comment that follows strings begins a new group. Comment lines in a row are
            // joined, so " All" and " differ." become " All differ." and a phrase is found even
            // across a line break.
            if (!groups.back().lines.empty()) groups.emplace_back();
            groups.back().comment += line.substr(1);
            continue;
        }
        const std::size_t tab = line.find('\t');
        // The first character that is not a digit must be the tab, and at least one digit must
        // come before it. A line without a tab is reported and then skipped.
        EXPECT_TRUE(tab != std::string::npos && tab > 0 && line.find_first_not_of("0123456789") == tab) << line;
        // The text is kept as written in the file, so escapes such as "\n" are still two
        // characters here.
        if (tab != std::string::npos)
            groups.back().lines.push_back({static_cast<std::uint32_t>(std::atoi(line.c_str())), line.substr(tab + 1)});
    }
    return groups;
}

CString folded(const std::string& text) {
    return CString(text.c_str()).MakeLower();
}

}  // namespace

TEST(Texts, AreNeverEmptyAndHaveUniqueIds) {
    for (const char* module : {"VyrevBase130", "VyreLand130", "KivBase80", "RoadSigns130"}) {
        // Ids need to be unique only within one table, so the set starts empty for each module.
        std::set<std::uint32_t> ids;
        for (const Group& group : groupsOf(module))
            for (const Line& line : group.lines) {
                EXPECT_FALSE(line.text.empty()) << line.id;
                EXPECT_TRUE(ids.insert(line.id).second) << line.id << " occurs twice";
            }
    }
}

TEST(Texts, OfOneListDifferByMoreThanCase) {
    int lists = 0;
    for (const Group& group : groupsOf("VyrevBase130")) {
        if (group.comment.find("All differ.") == std::string::npos) continue;
        ++lists;
        std::map<CString, std::uint32_t> seen;
        for (const Line& line : group.lines) {
            // An entry that exists is left alone, so `other` holds the id of the first string with
            // this text and the message can name both.
            const auto [other, isNew] = seen.try_emplace(folded(line.text), line.id);
            EXPECT_TRUE(isNew) << line.text << ": " << other->second << " and " << line.id;
        }
    }
    EXPECT_GT(lists, 60);
}

// Units are typed after a number, so no part of a unit may look like part of the number.
TEST(Texts, OfUnitsCanBeReadAfterANumber) {
    std::set<CString> units;
    for (const Group& group : groupsOf("VyrevBase130")) {
        // The first letter is left out so that both "One blank first" and "one blank first" match.
        if (group.comment.find("ne blank first") == std::string::npos) continue;
        for (const Line& line : group.lines) {
            // Position 1 means exactly one blank followed by at least one more character, as in "
            // m".
            EXPECT_EQ(line.text.find_first_not_of(' '), 1u) << line.id;
            EXPECT_FALSE(std::isdigit(line.text[1]) || line.text[1] == '.') << line.id;
            EXPECT_TRUE(units.insert(folded(line.text)).second) << line.text << " occurs twice";
            const std::size_t slash = line.text.find('/');
            if (slash == std::string::npos) continue;
            // A digit on either side of the slash could be read as a fraction. " km/h" passes, but
            // " 1/h" would not.
            EXPECT_FALSE(std::isdigit(line.text[slash - 1]) || std::isdigit(line.text[slash + 1])) << line.id;
        }
    }
    EXPECT_GT(units.size(), 50u);
}

// A format string has either numbered inserts or `printf` conversions. A typing error could turn one kind into the
// other.
TEST(Texts, WithArgumentsUseOneKindOfFormat) {
    const StringTable table(KivResMgr::folder() / "VyrevBase130.strings");
    int formats = 0;
    for (const auto& [id, text] : table) {
        if (text.Find(u"%") < 0) continue;
        ++formats;
        const bool hasInserts = text.Find(u"!s!") >= 0 || text.Find(u"!d!") >= 0 || text.Find(u"!u!") >= 0;
        // Ten arguments cover the inserts %1 to %10. An insert with a higher number has no
        // argument and stays in the text, where the next check finds it.
        const CString full =
            KivResMgr::format(u"VyrevBase130", id, u"a", u"b", u"c", u"d", u"e", u"f", u"g", u"h", u"i", u"j");
        // With inserts, no "%" or "!" may be left after filling in, so such a text can't contain
        // these characters for their own sake either. Without inserts, the text must have a
        // `printf` conversion that is known here.
        EXPECT_TRUE(hasInserts ? full.FindOneOf(u"%!") < 0 : text.Find(u"%s") >= 0 || text.Find(u"%.*f") >= 0) << id;
    }
    EXPECT_GT(formats, 50);
}
