#pragma once

#include <vector>

#include "graphics/OxCmEntityColor.h"
#include "runtime/ErrorStatus.h"
#include "text/CString.h"

class OxDbDwgFiler;

// A colour that is stored and shown to users, such as the colour of a layer, of a colour attribute or of a grip glyph.
class OxCmColor {
public:
    OxCmColor() = default;
    explicit OxCmColor(OxCmEntityColor color) : color_(color) {}

    OxCmEntityColor entityColor() const { return color_; }
    OxCmEntityColor::ColorMethod colorMethod() const { return color_.colorMethod(); }
    std::uint16_t colorIndex() const { return color_.colorIndex(); }
    void setColorIndex(std::uint16_t index) { color_.setColorIndex(index); }
    void setRGB(std::uint8_t red, std::uint8_t green, std::uint8_t blue) { color_.setRGB(red, green, blue); }
    void setByLayer() { color_ = OxCmEntityColor(OxCmEntityColor::kByLayer); }

    Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer) const;
    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer);
    // Sets `bytes` to the four bytes of the colour. Fails if no colour is set, or if the format version isn't 33.
    Quarn::ErrorStatus serialize(int version, std::vector<std::uint8_t>& bytes) const;
    // Returns the colour's name for users. It can also be typed.
    CString colorNameForDisplay() const;

    friend bool operator==(const OxCmColor&, const OxCmColor&) = default;

private:
    OxCmEntityColor color_;
};
