#include <gtest/gtest.h>

#include "database/OxDbDatabase.h"
#include "framework/KivDatabaseData.h"
#include "host/HostSession.h"

namespace {

const CString application = u"Survey";
int living = 0;

struct SurveyData : KivDatabaseData {
    SurveyData() {
        ++living;
        whileConstructed = kivDataManager(application)->data(drawingAsked);
    }
    ~SurveyData() override {
        --living;
        whileDestroyed = kivDataManager(application)->data(database());
    }
    void initForDatabase(OxDbDatabase* drawing) override {
        KivDatabaseData::initForDatabase(drawing);
        duringInit = kivDataManager(application)->data(drawing);
    }

    static inline OxDbDatabase* drawingAsked = nullptr;
    static inline KivDatabaseData *whileConstructed = nullptr, *duringInit = nullptr, *whileDestroyed = nullptr;
};

class DatabaseData : public testing::Test {
protected:
    DatabaseData() {
        OxRxClass* dataClass = newOxRxClass(u"SurveyData", u"KivDatabaseData", 1214, oxrxCreate<SurveyData>);
        EXPECT_EQ(kivRegisterDataClass(application, dataClass), Quarn::eOk);
        EXPECT_EQ(kivRegisterDataClass(application, dataClass), Quarn::eDuplicateKey);
        EXPECT_EQ(kivRegisterDataClass(u"Other", OxRxObject::desc()), Quarn::eInvalidInput);
    }
    ~DatabaseData() override { kivUnregisterDataClass(application); }

    HostSession host;
};

}  // namespace

TEST_F(DatabaseData, IsCreatedWithTheDrawingAndKept) {
    OxDbDatabase drawing(true), other(true);
    EXPECT_EQ(living, 2);
    KivDataManager* manager = kivDataManager(application);
    KivDatabaseData* data = manager->data(&drawing);
    ASSERT_NE(data, nullptr);
    EXPECT_EQ(data->database(), &drawing);
    EXPECT_NE(manager->data(&other), data);
    EXPECT_EQ(manager->data(&drawing), data);
    EXPECT_EQ(SurveyData::duringInit, manager->data(&other));
    EXPECT_EQ(manager->data(nullptr), nullptr);
}

TEST_F(DatabaseData, IsAvailableDuringGoodbyeButNotInItsDestructor) {
    struct Listener : OxDbDatabaseReactor {
        void goodbye(const OxDbDatabase* drawing) override {
            answer = kivDataManager(application)->data(const_cast<OxDbDatabase*>(drawing));
        }
        KivDatabaseData* answer = nullptr;
    } listener;
    auto drawing = std::make_unique<OxDbDatabase>(true);
    KivDatabaseData* data = kivDataManager(application)->data(drawing.get());
    SurveyData::whileDestroyed = data;
    drawing->addReactor(&listener);
    drawing.reset();
    EXPECT_EQ(listener.answer, data);
    EXPECT_EQ(SurveyData::whileDestroyed, nullptr);
    EXPECT_EQ(living, 0);
}

TEST_F(DatabaseData, IsDeletedWhenItsClassIsUnregistered) {
    OxDbDatabase drawing(true), other(true);
    kivUnregisterDataClass(application);
    EXPECT_EQ(living, 0);
    EXPECT_EQ(kivDataManager(application), nullptr);

    // A drawing that already exists gets its data at the first call of `data`.
    kivRegisterDataClass(application, oxrxFindOxRxClass(u"SurveyData"));
    SurveyData::drawingAsked = &drawing;
    KivDatabaseData* data = kivDataManager(application)->data(&drawing);
    SurveyData::drawingAsked = nullptr;
    EXPECT_NE(data, nullptr);
    EXPECT_EQ(SurveyData::whileConstructed, nullptr);
}
