#include "machine/Clock.h"

#include <unicode/timezone.h>

#include <ctime>

#include "machine/Times.h"

namespace {

const icu::TimeZone& zoneOf(const std::shared_ptr<const void>& zone) {
    return *static_cast<const icu::TimeZone*>(zone.get());
}

// Detects the zone only once: this is slow, because the machine's zone file is compared with those of all known zones.
std::shared_ptr<const icu::TimeZone> zoneOfMachine() {
    static const std::shared_ptr<const icu::TimeZone> zone(icu::TimeZone::detectHostTimeZone());
    return zone;
}

std::int64_t realNow() {
    timespec now;
    clock_gettime(CLOCK_REALTIME, &now);
    return now.tv_sec * ticksPerSecond + now.tv_nsec / 100;
}

Clock::Offset offset(const icu::TimeZone& zone, std::int64_t seconds, bool isLocal) {
    std::int32_t standard = 0, daylight = 0;
    UErrorCode error = U_ZERO_ERROR;
    zone.getOffset(static_cast<double>(seconds) * 1000, isLocal, standard, daylight, error);
    return {(standard + daylight) / 1000, daylight != 0};
}

}  // namespace

Clock::Clock() : zone_(zoneOfMachine()) {}

std::int64_t Clock::now() {
    if (!fixed_) return realNow() + moved_;
    const std::int64_t time = *fixed_;
    *fixed_ += step_;
    return time;
}

void Clock::fix(std::int64_t seconds, std::int64_t step) {
    fixed_ = seconds * ticksPerSecond;
    step_ = step;
}

void Clock::move(std::int64_t ticks) {
    (fixed_ ? *fixed_ : moved_) += ticks;
}

bool Clock::setZone(TextView name) {
    const icu::UnicodeString id(name.data(), static_cast<std::int32_t>(name.size()));
    std::shared_ptr<const icu::TimeZone> zone(icu::TimeZone::createTimeZone(id));
    if (*zone == icu::TimeZone::getUnknown()) return false;
    zone_ = std::move(zone);
    return true;
}

Clock::Offset Clock::offsetAt(std::int64_t seconds) const {
    return offset(zoneOf(zone_), seconds, false);
}

Clock::Offset Clock::offsetAtLocal(std::int64_t localSeconds) const {
    return offset(zoneOf(zone_), localSeconds, true);
}
