#include "graphics/OxCmColor.h"

#include "filers/OxDbDwgFiler.h"
#include "resources/KivResMgr.h"

Quarn::ErrorStatus OxCmColor::dwgOut(OxDbDwgFiler* filer) const {
    return filer->writeUInt32(color_.bits());
}

Quarn::ErrorStatus OxCmColor::dwgIn(OxDbDwgFiler* filer) {
    std::uint32_t bits = color_.bits();
    const auto status = filer->readUInt32(bits);
    color_ = OxCmEntityColor::fromBits(bits);
    return status;
}

Quarn::ErrorStatus OxCmColor::serialize(int version, std::vector<std::uint8_t>& bytes) const {
    if (version != 33 || colorMethod() == OxCmEntityColor::kNone) return Quarn::eInvalidInput;
    const std::uint32_t bits = color_.bits();
    bytes.clear();
    for (int shift = 0; shift < 32; shift += 8) bytes.push_back(static_cast<std::uint8_t>(bits >> shift));
    return Quarn::eOk;
}

CString OxCmColor::colorNameForDisplay() const {
    constexpr int byLayer = 20440, byBlock = 20439;
    constexpr int names[] = {20446, 20448, 20443, 20442, 20438, 20444, 20447};  // for the indexes 1 to 7
    const auto text = [](int id) { return KivResMgr::load(u"VyrevBase130", id); };

    CString name;
    switch (colorMethod()) {
        case OxCmEntityColor::kByLayer:
            return text(byLayer);
        case OxCmEntityColor::kNone:
        case OxCmEntityColor::kByBlock:
            return text(byBlock);
        case OxCmEntityColor::kByColor:
            name.Format(u"%d,%d,%d", color_.red(), color_.green(), color_.blue());
            return name;
        case OxCmEntityColor::kByIndex:
            break;
    }
    if (colorIndex() >= 1 && colorIndex() <= std::size(names)) return text(names[colorIndex() - 1]);
    name.Format(u"Color %d", colorIndex());
    return name;
}
