#pragma once

#include "dbobject/display/LevelOfDetail.h"
#include "dbobject/display/VyreDbDispRep.h"

// How a sign looks from above, where its board is no more than a line: that line, an arrow from those who read the
// sign, and its text. From anywhere else, and where the sign is taken apart, the board itself is drawn.
class RoadSignDisplay : public VyreDbDispRep {
    VYRE_DECLARE_CLASS(RoadSignDisplay);

    static constexpr const char16_t* name = u"RoadSign";

protected:
    bool draw(const KivDbEntity& entity, KivStreamQuarn& stream) override;
};

// The text of a sign as viewports show it. It lies so that it can be read there, so there is a piece for each quarter
// turn, which all viewports share that are turned the same way.
class RoadSignCaptions : public VyreLODManagerDrawable {
public:
    void draw(const OxDbObject& sign, KivStreamQuarn& stream);

private:
    VyreLODChildDrawable* createChild(std::uint32_t quarterTurns, const OxDbObject* sign,
                                      VyreLODManagerDrawable* manager) override;
};
