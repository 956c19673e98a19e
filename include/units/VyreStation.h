#pragma once

#include "units/VyreStringLinear.h"

// A distance along an alignment. Its text has a station symbol some digits before the decimal symbol: 123.45 is
// "1+23.45".
//
// A station may have leading text, such as the name of its region: "BL 1+23.45". In interval notation, the number
// before the symbol counts major intervals: with intervals of 20, a distance of 133.45 is "6+13.45". The value then
// isn't the distance any more, but 613.45, the number that gives this text.
class VyreStation : public VyreStringLinear {
public:
    // `symbolDigits` is ignored, since the format has its own. If the interval isn't above 0, there are no intervals.
    VyreStation(double value, const VyreFormatInfo& format, std::uint32_t unitScheme, int symbolDigits,
                double majorInterval);
    VyreStation(const CString& text, int precision, int symbolDigits, double majorInterval, int intervalMode);
    VyreStation(const CString& leadingText, double value, int precision, int symbolDigits, double majorInterval,
                int intervalMode);
    VyreStation(double value, int precision, int symbolDigits, double majorInterval, int intervalMode);

    void setDefaultFormat(int unitSystem) override;
    CString& formatOutputPart(CString& out, int part) const override;

    // Returns the whole text. `symbolPosition` is set to the position of the station symbol in it, or -1.
    virtual CString getDisplayText(bool withLeadingText, int* symbolPosition) const;
    virtual CString getDisplayText(bool withLeadingText) const;
    // Reads text such as "BL 1+23.45", in which the marker, here a blank, separates the leading text from the station.
    // The leading text is stored even if the rest can't be read. A marker within the number is ignored.
    virtual int parseWithMarker(const CString& text, const CString& marker, CString* message);
    virtual CString getLeadingText() const { return leadingText_; }
    virtual void setLeadingText(const CString& text) { leadingText_ = text; }
    virtual double getStation() const { return getValue(); }
    // Returns the text without prefix, leading text and suffix.
    virtual CString& formatNumber(CString& out, int* symbolPosition) const;
    virtual CString& formatNumber(CString& out) const;
    using VyreStringLinear::formatNumber;
    // Sets number and unit, or keeps both if the text can't be read. The station symbol is simply left out, so that
    // "12+5" is 125. Leading text isn't accepted.
    virtual int parseStation(const CString& text, CString* message);
    virtual void setStation(double value) { setValue(value); }
    virtual CString getLeftOfSymbol() const;
    virtual CString getRightOfSymbol() const;
    // Returns the number without its station symbol, but with enough leading zeros for it. `symbolPosition` is set to
    // the place where the symbol belongs.
    virtual CString formatStationNumber(int* symbolPosition) const;

    // The number of digits between station symbol and decimal symbol, 0 to 5. 0 shows no symbol, -1 means 2.
    virtual int getSymbolDigits() const { return symbolDigits_ < 0 ? 2 : symbolDigits_; }
    virtual int setSymbolDigits(int digits);
    virtual CString getStationSymbol() const { return stationSymbol_; }
    // Returns the symbol as it is shown: for "±", this is "+" or "-", by the sign of the value.
    virtual CString getShownStationSymbol() const;
    virtual void setStationSymbol(const CString& text) { stationSymbol_ = text; }
    virtual CString getLeadingSeparator() const { return leadingSeparator_; }
    virtual void setLeadingSeparator(const CString& text) { leadingSeparator_ = text; }
    virtual int getMinimumWidth() const { return minimumWidth_; }
    virtual void setMinimumWidth(int width) { minimumWidth_ = width; }
    // The two options, the open text and the close text aren't used by the station. They are kept for callers.
    virtual bool getFirstOption() const { return firstOption_; }
    virtual void setFirstOption(bool option) { firstOption_ = option; }
    virtual CString getOpenText() const { return openText_; }
    virtual void setOpenText(const CString& text) { openText_ = text; }
    virtual CString getCloseText() const { return closeText_; }
    virtual void setCloseText(const CString& text) { closeText_ = text; }
    virtual bool getSecondOption() const { return secondOption_; }
    virtual void setSecondOption(bool option) { secondOption_ = option; }
    virtual bool getDropZeroDecimals() const { return dropsZeroDecimals_; }
    virtual void setDropZeroDecimals(bool drop) { dropsZeroDecimals_ = drop; }
    virtual bool getNoIntervalPadding() const { return noIntervalPadding_; }
    virtual void setNoIntervalPadding(bool off) { noIntervalPadding_ = off; }
    // Pads the digits after the station symbol to the width of the interval: "6+3.45" becomes "6+03.45".
    virtual CString& padIntervalText(CString& text) const;
    // If this is off, the station is shown as a plain number.
    virtual bool getUseStationFormat() const { return usesStationFormat_; }
    virtual void setUseStationFormat(bool use) { usesStationFormat_ = use; }

    virtual VyreStation& operator=(const CString& text);
    virtual VyreStation& operator=(double value);
    VYRE_COMPOUND_UNIT_OPERATORS(VyreStation)

    // Inserts the station symbol at a position before `decimalAt`. Adds its length to `decimalAt` and `afterSymbol`.
    virtual void insertStationSymbol(int position, CString& text, int& decimalAt, int& afterSymbol) const;

    double numberOf(const VyreStation& other) const { return other.getValue(); }

private:
    // Converts a distance into the number that represents it in interval notation.
    void applyMajorInterval(double distance, double interval);
    int findDecimalSymbol(const CString& text) const;
    // Returns the position of the station symbol in formatted text, or -1 if there is none.
    int findShownSymbol(const CString& text) const;
    std::u16string_view wholeNumberOf(std::u16string_view typed, const CString& symbol) const;
    // Replaces the station symbol in typed text by "+". Returns false if there is none.
    bool unifyStationSymbol(CString& text) const;
    bool hasStrayMark(std::u16string_view typed) const;
    // Returns whether `before`, the text before a marker, is leading text. A number is leading text only if a station
    // with a symbol follows: "2 1+23.45", but not "12 1/2" or "1 200".
    bool isLeadingText(const CString& before, const CString& behind) const;

    CString leadingText_;
    int symbolDigits_ = -1;
    CString stationSymbol_ = u"+";
    CString leadingSeparator_ = u" ";
    int minimumWidth_ = 4;
    CString openText_ = u"(";
    CString closeText_ = u")";
    bool firstOption_ = false;
    bool dropsZeroDecimals_ = true;
    bool noIntervalPadding_ = true;
    bool secondOption_ = false;
    bool usesStationFormat_ = false;
    double majorInterval_ = 0;
    int intervalMode_ = 0;
};
