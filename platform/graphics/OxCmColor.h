#pragma once

#include <vector>

#include "graphics/OxCmEntityColor.h"
#include "runtime/ErrorStatus.h"
#include "text/CString.h"

class OxDbDwgFiler;

// A colour that is stored and shown: those of layers, of colour attributes, of grip glyphs.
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
    // The colour's four bytes, for format version 33. Fails when no colour is set.
    Quarn::ErrorStatus serialize(int version, std::vector<std::uint8_t>& bytes) const;
    // A name that can be typed back.
    CString colorNameForDisplay() const;

    friend bool operator==(const OxCmColor&, const OxCmColor&) = default;

private:
    OxCmEntityColor color_;
};
