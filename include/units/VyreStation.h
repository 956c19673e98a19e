#pragma once

#include "units/VyreStringLinear.h"

// A distance along an alignment, written with a symbol some digits in front of the decimal symbol: 123.45 is "1+23.45".
//
// A station may have a leading text, such as the name of its region: "BL 1+23.45". In interval notation the symbol
// stands behind a count of major intervals instead: 133.45 is "6+13.45" with intervals of 20. The value then is the
// number that shows so, 613.45, and no longer the distance.
class VyreStation : public VyreStringLinear {
public:
    // The format's own count of symbol digits replaces `symbolDigits`. An interval that isn't above 0 means none.
    VyreStation(double value, const VyreFormatInfo& format, std::uint32_t unitScheme, int symbolDigits,
                double majorInterval);
    VyreStation(const CString& text, int precision, int symbolDigits, double majorInterval, int intervalMode);
    VyreStation(const CString& leadingText, double value, int precision, int symbolDigits, double majorInterval,
                int intervalMode);
    VyreStation(double value, int precision, int symbolDigits, double majorInterval, int intervalMode);

    void setDefaultFormat(int unitSystem) override;
    CString& formatOutputPart(CString& out, int part) const override;

    // The whole text; the position of the station symbol in it, or -1.
    virtual CString getDisplayText(bool withLeadingText, int* symbolPosition) const;
    virtual CString getDisplayText(bool withLeadingText) const;
    // What stands before the marker becomes the leading text, even when the rest can't be read. A marker within the
    // number doesn't count.
    virtual int parseWithMarker(const CString& text, const CString& marker, CString* message);
    virtual CString getLeadingText() const { return leadingText_; }
    virtual void setLeadingText(const CString& text) { leadingText_ = text; }
    virtual double getStation() const { return getValue(); }
    // Without prefix, leading text and suffix.
    virtual CString& formatNumber(CString& out, int* symbolPosition) const;
    virtual CString& formatNumber(CString& out) const;
    using VyreStringLinear::formatNumber;
    // Takes over number and unit; both stay when the text can't be read. The symbol is only left out: "12+5" is 125. A
    // leading text isn't understood.
    virtual int parseStation(const CString& text, CString* message);
    virtual void setStation(double value) { setValue(value); }
    virtual CString getLeftOfSymbol() const;
    virtual CString getRightOfSymbol() const;
    // The digits, padded so that the symbol finds its place; where that is.
    virtual CString formatStationNumber(int* symbolPosition) const;

    // Digits between the station symbol and the decimal symbol, 0 to 5; 0 shows no symbol and -1 counts as 2.
    virtual int getSymbolDigits() const { return symbolDigits_ < 0 ? 2 : symbolDigits_; }
    virtual int setSymbolDigits(int digits);
    // "±" is shown as "+" or "-", by the value's sign.
    virtual CString getStationSymbol() const { return stationSymbol_; }
    virtual CString getShownStationSymbol() const;
    virtual void setStationSymbol(const CString& text) { stationSymbol_ = text; }
    virtual CString getLeadingSeparator() const { return leadingSeparator_; }
    virtual void setLeadingSeparator(const CString& text) { leadingSeparator_ = text; }
    virtual int getMinimumWidth() const { return minimumWidth_; }
    virtual void setMinimumWidth(int width) { minimumWidth_ = width; }
    // The options and the texts around are kept for callers.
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
    // Fills the rest of an interval up to the interval's own width: "6+3.45" becomes "6+03.45".
    virtual CString& padIntervalText(CString& text) const;
    // Without it, the station is shown as a plain number.
    virtual bool getUseStationFormat() const { return usesStationFormat_; }
    virtual void setUseStationFormat(bool use) { usesStationFormat_ = use; }

    virtual VyreStation& operator=(const CString& text);
    virtual VyreStation& operator=(double value);
    VYRE_COMPOUND_UNIT_OPERATORS(VyreStation)

    // Puts the shown symbol into the digits at a position below `decimalAt`. That and `behindSymbol` move on with it.
    virtual void insertStationSymbol(int position, CString& text, int& decimalAt, int& behindSymbol) const;

    double numberOf(const VyreStation& other) const { return other.getValue(); }

private:
    // Turns a distance into the number of its interval notation.
    void applyMajorInterval(double distance, double interval);
    int findDecimalSymbol(const CString& text) const;
    // In a shown text; -1 when it has none.
    int findShownSymbol(const CString& text) const;
    std::u16string_view wholeNumberOf(std::u16string_view typed, const CString& symbol) const;
    // In a typed text it becomes "+"; false when it has none.
    bool unifyStationSymbol(CString& text) const;
    bool hasStrayMark(std::u16string_view typed) const;
    // A number is leading text only in front of a station with its symbol: "2 1+23.45", but not "12 1/2" or "1 200".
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
