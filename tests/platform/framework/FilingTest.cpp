/*
 * Reads past the end of an empty record while nested scopes are open and checks that just the
 * innermost open one is reported.
 */
#include <gtest/gtest.h>

#include "filers/DwgPlayer.h"
#include "framework/KivDbObject.h"
#include "framework/KivFiling.h"
#include "machine/Desktop.h"
#include "machine/TestMachine.h"

TEST(FilingScope, TheInnermostClassThatCantBeReadIsNamed) {
    TestMachine machine;
    const DwgRecord empty;
    {
        DwgPlayer player(empty);
        const KivFilingScope outer(&player, nullptr, KivDbObject::desc());
        { const KivFilingScope whole(&player, nullptr, OxDbObject::desc()); }
        // The scope before this one has ended without a failed read, so its class isn't reported.
        const KivFilingScope inner(&player, nullptr, KivImpObj::desc());
        std::int32_t value = 0;
        player.readInt32(value);
    }
    EXPECT_EQ(machine->desktop.debugOutput, std::deque<CString>{u"KivImpObj can't be read: eEndOfFile"});
}
