#include "formats/Json.h"

#include <gtest/gtest.h>

using zel::Dom;

TEST(Json, KeepsTheOrderAndTypesOfValues) {
    Dom entry = Dom::object();
    entry.set("Type", "Stra\u00DFe");
    entry.set("Count", 3);
    Dom list = Dom::array();
    EXPECT_EQ(list.toText(), "[]");
    list.append(entry);
    entry.set("Count", 4);
    list.append(entry);
    list.append(list);
    const std::string text = "{\"Type\":\"Stra\u00DFe\",\"Count\":3},{\"Type\":\"Stra\u00DFe\",\"Count\":4}";
    EXPECT_EQ(list.toText(), "[" + text + ",[" + text + "]]");

    Dom read;
    ASSERT_TRUE(read.parse(list.toText()));
    EXPECT_EQ(read, list);
    EXPECT_EQ(read.size(), 3u);
    EXPECT_EQ(read.at(1).member("Count").integer(), 4);
    EXPECT_EQ(read.at(0).member("Type").text(), "Stra\u00DFe");
    EXPECT_EQ(read.at(9).member("none").kind(), Dom::Kind::Null);

    for (const char* damaged : {"", "[1,", "{a:1}", "[1] 2"}) EXPECT_FALSE(read.parse(damaged)) << damaged;
    EXPECT_EQ(read, list);
    ASSERT_TRUE(read.parse("[true, 1.5, null]"));
    EXPECT_TRUE(read.at(0).boolean());
    EXPECT_EQ(read.at(1).real(), 1.5);
}
