/*
 * Reads one token per call of `yylex`, which skips white space and chooses a reader by the first
 * character. The chosen reader creates the node, if there is one, and moves `position_` past the
 * token. `position_` is the only state kept between calls, so tokens can only be read once and in
 * order. Unknown input doesn't throw: it gives the token YYUNDEF, and `position_` still advances.
 */
#include "expressions/ExpressionLexer.h"

#include <algorithm>
#include <limits>
#include <numbers>

#include "ExpressionGrammar.h"
#include "atoms/VyreAtom.h"
#include "attributes/VyreAttribute.h"
#include "expressions/ExpressionProgram.h"
#include "text/Characters.h"
#include "text/Numbers.h"

using Node = VyreAttrExpressionLexer::Node;
using VyreAttrExpression::Location;
using Token = VyreAttrExpression::Parser::token;

// `start` and `end` are stored as passed. Operators pass their last character as `end`, but
// numbers and names pass the position after it.
template <class T>
static std::unique_ptr<T> makeNode(std::size_t start, std::size_t end) {
    auto node = std::make_unique<T>();
    node->start = static_cast<std::int64_t>(start);
    node->end = static_cast<std::int64_t>(end);
    return node;
}

// Zero must count as a delimiter: `at` returns it beyond the end of the text, and this is what
// stops `endOfWord`. Braces and dots aren't delimiters, so they don't end a word.
bool VyreAttrExpressionLexer::isDelimiter(char16_t character) {
    static constexpr std::u16string_view operators = u"!&()*+,-/<=>^|~";
    return character == 0 || isWhiteSpace(character) || operators.find(character) != operators.npos;
}

std::size_t VyreAttrExpressionLexer::endOfWord(std::size_t from) const {
    while (!isDelimiter(at(from))) ++from;
    return from;
}

int VyreAttrExpressionLexer::yylex(Node& node, Location& location) {
    node.reset();
    // Set before white space is skipped. In `a + b`, the plus sign gets the columns 1 to 2,
    // although it is only at 2.
    location.firstColumn = static_cast<int>(position_);
    while (isWhiteSpace(at(position_))) ++position_;

    const std::size_t start = position_;
    const char16_t first = at(start);
    int token = 0;
    // Without white space at the end, `lastColumn` keeps the value that the caller passed in.
    if (first == 0) {
        // If the text ends too early, there is no character that can be marked as wrong. Mark the white space at the
        // end of the text instead.
        if (start > static_cast<std::size_t>(location.firstColumn)) location.lastColumn = static_cast<int>(start) - 1;
        return Token::YYEOF;
    }
    // The order matters: a digit or dot must be tested before words. A leading minus is a
    // delimiter, so `-5` gives two tokens, the operator and the number 5.
    if (first == u'{')
        token = readBraces(node);
    else if (isDelimiter(first))
        token = readOperator(node);
    else if (isDigit(first) || first == u'.')
        token = readNumber(node);
    else
        token = readWord(node);
    location.lastColumn = static_cast<int>(position_) - 1;
    // Unlike the columns, this text starts after the white space.
    if (token == Token::YYUNDEF) location.text = text_.substr(start, position_ - start);
    return token;
}

// --- operators ---

template <class T>
int VyreAttrExpressionLexer::makeOperator(Node& node, int token, std::size_t length) {
    // The node must be created before `position_` moves. For `<=` at position 4, it gets 4 and 5,
    // and reading continues at 6.
    node = makeNode<T>(position_, position_ + length - 1);
    position_ += length;
    return token;
}

int VyreAttrExpressionLexer::readOperator(Node& node) {
    const char16_t next = at(position_ + 1);
    switch (at(position_)) {
        case u'(':
            return ++position_, Token::tagLPAREN;
        case u')':
            return ++position_, Token::tagRPAREN;
        case u',':
            return ++position_, Token::tagCOMMA;
        case u'+':
            return makeOperator<VyreAttrExpressionADD>(node, Token::tagADD);
        case u'-':
            return makeOperator<VyreAttrExpressionSUB>(node, Token::tagSUB);
        case u'*':
            return makeOperator<VyreAttrExpressionMUL>(node, Token::tagMUL);
        case u'/':
            return makeOperator<VyreAttrExpressionDIV>(node, Token::tagDIV);
        case u'^':
            return makeOperator<VyreAttrExpressionPWR>(node, Token::tagPWR);
        case u'=':
            return makeOperator<VyreAttrExpressionEQ>(node, Token::tagEQ);
        case u'~':
            return makeOperator<VyreAttrExpressionFEQ>(node, Token::tagFEQ);
        case u'&':
            return makeOperator<VyreAttrExpressionAND>(node, Token::tagAND);
        case u'|':
            return makeOperator<VyreAttrExpressionOR>(node, Token::tagOR);
        case u'<':
            // The two-character operators are tested first, otherwise `<=` would be split into `<`
            // and `=`.
            if (next == u'=') return makeOperator<VyreAttrExpressionLTE>(node, Token::tagLTE, 2);
            if (next == u'~') return makeOperator<VyreAttrExpressionFLTE>(node, Token::tagFLTE, 2);
            return makeOperator<VyreAttrExpressionLT>(node, Token::tagLT);
        case u'>':
            if (next == u'=') return makeOperator<VyreAttrExpressionGTE>(node, Token::tagGTE, 2);
            if (next == u'~') return makeOperator<VyreAttrExpressionFGTE>(node, Token::tagFGTE, 2);
            return makeOperator<VyreAttrExpressionGT>(node, Token::tagGT);
        // Only `!` gets here, because every other operator in `isDelimiter` has its own case. A
        // character added there also needs a case here, or it would be read as NOT.
        default:
            if (next == u'=') return makeOperator<VyreAttrExpressionNEQ>(node, Token::tagNEQ, 2);
            return makeOperator<VyreAttrExpressionNOT>(node, Token::tagNOT);
    }
}

// --- operands ---

int VyreAttrExpressionLexer::readNumber(Node& node) {
    // A minus or plus sign usually ends a word. But in a number such as 1e-5, it belongs to the exponent.
    std::size_t end = endOfWord(position_);
    // In `1e-5`, the word first ends at 2, before the minus sign. The `e` in front of it extends
    // the number to 4. Setting bit 32 makes `E` match too.
    if ((at(end - 1) | 32) == u'e' && (at(end) == u'-' || at(end) == u'+')) end = endOfWord(end + 1);

    std::u16string_view rest;
    bool isTooLarge = false;
    const double value = readDouble(text_.substr(position_, end - position_), &rest, &isTooLarge);
    // Gives back what `readDouble` didn't use. If nothing was used, as for a single dot, one
    // character is skipped as unknown.
    end -= rest.size();
    if (end == position_) return ++position_, Token::YYUNDEF;
    // A number that runs into other characters, such as `2x`, is read again as a word. This works
    // because `position_` hasn't moved yet.
    if (!isDelimiter(at(end))) return readWord(node);

    auto number = makeNode<VyreAttrExpressionCONST>(position_, end);
    // A number that is too large is still a valid token, with infinity as its value.
    number->value = isTooLarge ? std::numeric_limits<double>::infinity() : value;
    node = std::move(number);
    position_ = end;
    return Token::tagNUMBER;
}

// Returns the position of the brace that closes a name in braces. The name can contain braces itself: `{Depth {m}}`.
std::size_t VyreAttrExpressionLexer::matchingBrace(std::size_t from) const {
    // Starts at 1 for the opening brace before `from`. In `{Depth {m}}`, the depth goes to 2 at 7,
    // to 1 at 9 and to 0 at 10, which is returned. Without a matching brace, the result is `npos`.
    int depth = 1;
    while ((from = text_.find_first_of(u"{}", from)) != text_.npos && (depth += text_[from] == u'{' ? 1 : -1)) ++from;
    return from;
}

// Tries the name up to the first closing brace, then up to the matching one. For `{Depth {m}}`,
// these are `Depth {m` and `Depth {m}`. The first try also finds names that contain an unpaired
// opening brace.
int VyreAttrExpressionLexer::readBraces(Node& node) {
    const std::size_t start = position_ + 1, first = text_.find(u'}', start);
    std::size_t end = first;
    VyreAtom atom;
    const auto isName = [&] { return end != text_.npos && VyreAtom::lookup(text_.substr(start, end - start), atom); };
    if (!isName()) {
        end = matchingBrace(start);
        if (!isName()) end = text_.npos;
    }
    // Continues after the closing brace of the name. If no name was found, it continues after the
    // first closing brace, or at the end of the text if there is none.
    position_ = std::min(end == text_.npos ? first : end, text_.size() - 1) + 1;
    if (end == text_.npos) return Token::YYUNDEF;

    auto attribute = makeNode<VyreAttrExpressionATTRID>(start, end);
    attribute->atom = atom.id();
    node = std::move(attribute);
    // Braces always give an attribute name, even if the atom is also a function.
    return Token::tagNAME;
}

int VyreAttrExpressionLexer::readWord(Node& node) {
    const std::size_t start = position_;
    // Moves on before the lookup, so that an unknown word is skipped and marked as a whole.
    position_ = endOfWord(start);
    const CString word = text_.substr(start, position_ - start);

    VyreAtom atom;
    const bool isKnown = VyreAtom::lookup(word, atom);
    // The second lookup is only for words without capitals: `sqrt` is tried as `SQRT`, but `Sqrt`
    // is rejected.
    if (!isKnown && (CString(word).MakeLower() != word || !VyreAtom::lookup(CString(word).MakeUpper(), atom)))
        return Token::YYUNDEF;
    const std::uint32_t id = atom.id();
    const bool isFunction = findExpressionFunction(id);
    // A match in upper case only counts for functions. An attribute typed in the wrong case stays
    // unknown.
    if (!isKnown && !isFunction) return Token::YYUNDEF;

    if (id == expressionPi) {
        auto number = makeNode<VyreAttrExpressionCONST>(start, position_);
        number->value = std::numbers::pi;
        node = std::move(number);
        return Token::tagNUMBER;
    }
    // An atom can exist without being an attribute, so its kind decides.
    if (!isFunction && VyreAttribute::kindOf(id) == VyreAttribute::kNONE) return Token::YYUNDEF;
    auto name = makeNode<VyreAttrExpressionATTRID>(start, position_);
    name->atom = id;
    node = std::move(name);
    // Functions and attributes share a node type. Only the token tells the parser which one it is.
    return isFunction ? Token::tagFCNNAME : Token::tagNAME;
}
