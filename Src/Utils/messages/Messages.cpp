#include "Utils/messages/Messages.h"

#include "frame/base/VyreBaseServices.h"

static std::uint32_t show(const char16_t* text, std::uint32_t style) {
    VyreBaseServices* services = getVyreBaseServices();
    return services ? services->callHook(text, nullptr, style, 1) : 0;
}

std::uint32_t showInformationMessage(const char16_t* text) {
    return show(text, 64);
}

std::uint32_t showErrorMessage(const char16_t* text) {
    return show(text, 16);
}
