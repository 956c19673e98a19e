#pragma once

#include "dbobject/display/LevelOfDetail.h"
#include "dbobject/display/VyreDbDispRep.h"

class VyreDbRoadSign;

// Draws signs in plan view. From above, a board is only a line, so this draws the line, an arrow that points from the
// reader to the sign, and the sign's text. In all other views, and when a sign is exploded, the board itself is drawn.
class RoadSignDisplay : public VyreDbDispRep {
    VYRE_DECLARE_CLASS(RoadSignDisplay);

    static constexpr const char16_t* name = u"RoadSign";

protected:
    bool draw(const KivDbEntity& entity, KivStreamQuarn& stream) override;
};

// The text of a sign in plan view. Each viewport shows the text turned so that it can be read. For each of the four
// possible directions, the text is drawn only once, and all viewports with that direction share the result.
class RoadSignCaptions : public VyreLODManagerDrawable {
public:
    void draw(const VyreDbRoadSign& sign, KivStreamQuarn& stream);

    struct Content {
        OxGePoint3d position;
        double height = 0;
        CString text;
        bool operator==(const Content&) const = default;
    };

private:
    VyreLODChildDrawable* createChild(std::uint32_t quarterTurns, const OxDbObject* sign,
                                      VyreLODManagerDrawable* manager) override;

    Content content_;  // as it was last drawn
};
