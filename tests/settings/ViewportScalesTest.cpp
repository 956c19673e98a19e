#include "settings/ViewportScales.h"

#include <array>
#include <utility>

#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbLayout.h"
#include "database/OxDbViewport.h"
#include "framework/KivStreams.h"
#include "framework/KivView.h"
#include "graphics/OxGiRecorder.h"
#include "support/SettingsTest.h"
#include "units/VyreUnitConverter.h"
#include "utilities/SubEntServicesStandIn.h"

static OxDbObjectId addViewport(const OxDbDatabase& drawing, int standardScale, double customScale) {
    const SmartObject<OxDbBlockTableRecord> paper(drawing.paperSpaceId(), OxDb::kForWrite);
    auto* const viewport = new OxDbViewport;
    viewport->setStandardScale(standardScale);
    viewport->setCustomScale(customScale);
    OxDbObjectId id;
    EXPECT_EQ(paper->appendEntity(id, viewport), Quarn::eOk);
    viewport->close();
    return id;
}

class ViewportScalesTest : public DrawingTest {};

TEST_F(ViewportScalesTest, ViewportsHaveAStandardOrACustomScale) {
    const OxDbObjectId layout = SmartObject<OxDbBlockTableRecord>(drawing.paperSpaceId())->layoutId();
    SmartObject<OxDbLayout>(layout, OxDb::kForWrite)->setPlotPaperUnits(OxDbPlotSettings::kMillimeters);
    const OxDbObjectId id = addViewport(drawing, 0, 1);
    double factor = 7;
    const KivView view(id, &drawing);
    const auto standard = [&](int code, double customScale) {
        const SmartObject<OxDbViewport> viewport(id, OxDb::kForWrite);
        viewport->setStandardScale(code);
        viewport->setCustomScale(customScale);
        return getViewportStandardScaleFactor(factor, &view);
    };
    // The custom scale is 0.25 in all these cases. Codes 13, 34 and 23 give factors of their own
    // regardless of it, while the 4 expected for 5 and 99 equals 1 / 0.25.
    for (const auto& [code, expected] : {std::pair{13, 100.0}, {34, 1.0}, {23, 32.0 / 3}, {5, 4.0}, {99, 4.0}}) {
        EXPECT_EQ(standard(code, 0.25), Quarn::eOk);
        EXPECT_EQ(factor, expected) << code;
    }
    // A custom scale of 0 gives no factor. The call fails and leaves the 4 of the last case in
    // place.
    EXPECT_EQ(standard(1, 0), Quarn::eNotInPaperspace);
    EXPECT_EQ(factor, 4);
    // The id passed here is used instead of that of the view, and a block isn't a viewport.
    EXPECT_EQ(getViewportCustomScaleFactor(factor, &view, drawing.paperSpaceId()), Quarn::eWrongObjectType);
    standard(1, 0.5);  // half a millimetre of paper shows a metre
    EXPECT_EQ(getViewportCustomScaleFactor(factor, &view), Quarn::eOk);
    // A metre is 1000 mm, and 1000 / 0.5 = 2000.
    EXPECT_DOUBLE_EQ(factor, 2000);
    EXPECT_FALSE(getLineWeightDisplay());
    drawing.setLineWeightDisplay(true);
    EXPECT_TRUE(getLineWeightDisplay(&drawing));
}

class DrawingScaleTest : public SettingsTest {};

TEST_F(DrawingScaleTest, TheScaleComesFromTheSettingsOrTheViewport) {
    double factor = 7;
    const auto scales = [&] {
        std::array<double, 2> found{};
        EXPECT_EQ(getDrawingScaleFactor(found[0], &drawing), Quarn::eOk);
        EXPECT_EQ(getSettingsOrViewportScale(found[1], &drawing), Quarn::eOk);
        return found;
    };
    EXPECT_EQ(scales(), (std::array{1.0, 1.0}));
    settings.setInt(kSettingsDrawingUnit, kMetre);
    settings.setDouble(kSettingsDrawingScale, 0.05);  // a millimetre of paper shows 0.05 m, so this is 1:50
    // The first function converts units, 0.05 m / 0.001 m = 50, and the second returns the setting
    // as it is.
    EXPECT_EQ(scales(), (std::array{50.0, 0.05}));

    EXPECT_TRUE(getViewportIdOfContext().isNull());
    SubEntServicesStandIn services;
    services.viewport = addViewport(drawing, 13, 0.25);
    EXPECT_EQ(getViewportIdOfContext(), services.viewport);
    // The current viewport already determines the second scale, with the 100 of code 13. The first
    // one still comes from the settings and follows the viewport only after tile mode is turned
    // off: 1000 mm / 0.25 mm = 4000.
    EXPECT_EQ(scales(), (std::array{50.0, 100.0}));
    drawing.setTilemode(false);
    EXPECT_EQ(scales()[0], 4000);  // a quarter of a millimetre of paper shows a metre

    // Graphics that are drawn for a certain viewport use the scale of this viewport, not that of the current one. If
    // there is no viewport, the scale from the settings is used.
    OxGiRecorder drawn;
    const KivStreamOxGi stream(&drawn.viewportDraw(), nullptr, &drawing);
    EXPECT_EQ(getDrawingScaleFactor(factor, &drawing, &stream), Quarn::eOk);
    EXPECT_EQ(factor, 50);
    // The id moves from the service to the view of the stream. There is no current viewport any
    // more, so the 4000 below can only come from the stream, and calls without a stream return to
    // the settings.
    drawn.view.objectId = std::exchange(services.viewport, {});
    EXPECT_EQ(getDrawingScaleFactor(factor, &drawing, &stream), Quarn::eOk);
    EXPECT_EQ(factor, 4000);
    EXPECT_EQ(scales(), (std::array{50.0, 0.05}));

    settings.setDouble(kSettingsDrawingScale, 0);
    // The plus signs turn the lambdas into function pointers of one type, which the list needs.
    for (const auto read : {+[](double&scale, OxDbDatabase*of) { return getDrawingScaleFactor(scale, of); },
                            +[](double&scale, OxDbDatabase*of) { return getSettingsOrViewportScale(scale, of); }}) {
        EXPECT_EQ(read(factor, &drawing), Quarn::eNotInPaperspace);
        // Unlike the scale of a viewport above, a failed call sets the factor to 1 here.
        EXPECT_EQ(factor, 1);
    }

    EXPECT_EQ(getDrawingScaleFactor(factor, nullptr), Quarn::eNoDatabase);
    EXPECT_EQ(factor, 1);
    // This comes last, because the checks above need the settings that are out of reach from here
    // on.
    settingsFinders().rootNode = nullptr;
    EXPECT_NE(getDrawingScaleFactor(factor, &drawing), Quarn::eOk);
}

TEST_F(DrawingScaleTest, TheCurrentViewportOnlyScalesDrawingsThatItShows) {
    settings.setInt(kSettingsDrawingUnit, kMetre);
    settings.setDouble(kSettingsDrawingScale, 0.05);  // 1:50
    SubEntServicesStandIn services;
    services.viewport = addViewport(drawing, 13, 0.25);
    OxDbDatabase other(true, true);
    other.setTilemode(false);
    double factor = 0;
    EXPECT_EQ(getDrawingScaleFactor(factor, &other), Quarn::eOk);
    EXPECT_EQ(factor, 50);
    EXPECT_EQ(getSettingsOrViewportScale(factor, &other), Quarn::eOk);
    EXPECT_EQ(factor, 0.05);
    // The link to a block of `drawing` is all that changes, and the scale goes from the 0.05 of
    // the settings to the 100 of the viewport.
    other.setXrefBlockId(drawing.modelSpaceId());  // now the viewport shows it as an attached drawing
    EXPECT_EQ(getSettingsOrViewportScale(factor, &other), Quarn::eOk);
    EXPECT_EQ(factor, 100);
}
