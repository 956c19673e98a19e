#include <algorithm>
#include <functional>
#include <map>
#include <set>

#include "atoms/VyreAtom.h"
#include "expressions/ExpressionAttribute.h"
#include "expressions/ExpressionParser.h"
#include "expressions/ExpressionSteps.h"
#include "framework/KivFiling.h"
#include "text/Characters.h"
#include "text/Numbers.h"

using Status = Quarn::ErrorStatus;

// Class version from which names are filed as atoms.
static constexpr int namesAsAtoms = 564;

// How the text of an expression is filed: as a list of the built-in names that it uses, and the text with a placeholder
// for each of these names. User-defined names are left in the text, because they are the same in every language.
//
//     Width * 2 + {Pipe length}   →   Pipe length, Width;   [<[VyreAtom(2)]>] * 2 + [<[VyreAtom(1)]>]
namespace {

constexpr std::u16string_view beforeNumber = u"[<[VyreAtom(", behindNumber = u")]>]";

// Returns a name as it is written in a text, in braces if necessary.
CString writtenNameOf(VyreAtom atom) {
    const CString name = atom.name(true);
    return std::ranges::any_of(name.View(), VyreAttrExpressionLexer::isDelimiter) ? u"{" + name + u"}" : name;
}

// Returns whether looking up the atom's name finds this atom. It doesn't if another atom has the same name.
bool isFoundByName(VyreAtom atom) {
    VyreAtom found;
    return VyreAtom::lookup(atom.name(true), found) && found == atom;
}

// Returns the built-in names in the expression, beginning with the longest. Returns none if the expression is only a
// name, which is filed unchanged.
std::vector<VyreAtom> builtInNamesIn(VyreAttrExpressionNodeTypesBase& root) {
    std::set<std::uint32_t> ids;
    root.visitOperandsFirst([&](VyreBinaryTreeNode& node) {
        const auto* const name = dynamic_cast<const VyreAttrExpressionATTRID*>(&node);
        if (name && name != &root && !VyreAtom(name->atom).isRuntime()) ids.insert(name->atom);
    });
    std::vector<VyreAtom> atoms(ids.begin(), ids.end());
    std::erase_if(atoms, std::not_fn(isFoundByName));
    std::ranges::stable_sort(atoms, [](VyreAtom a, VyreAtom b) {
        const auto nameA = viewOf(a.name(true)), nameB = viewOf(b.name(true));
        return nameA.size() != nameB.size() ? nameA.size() > nameB.size() : nameA > nameB;
    });
    return atoms;
}

CString withNumbers(std::u16string_view text, const std::vector<VyreAtom>& atoms) {
    std::map<CString, CString> placeholders;
    for (std::uint32_t i = 0; i < atoms.size(); ++i) {
        CString placeholder;
        placeholder.Format(u"%s%u%s", beforeNumber, i + 1, behindNumber);
        placeholders.emplace(writtenNameOf(atoms[i]), placeholder);
    }
    CString result;
    for (std::size_t at = 0, end; at < text.size(); at = end) {
        end = at + 1;
        if (text[at] == u'{')
            end = std::min(text.find(u'}', at), text.size() - 1) + 1;
        else
            while (!VyreAttrExpressionLexer::isDelimiter(text[end - 1]) && end < text.size() &&
                   !VyreAttrExpressionLexer::isDelimiter(text[end]))
                ++end;
        const std::u16string_view token = text.substr(at, end - at);
        // A number is never a name, even if there is an attribute with that name.
        const bool isNumber = isDigit(text[at]) || text[at] == u'.';
        const auto found = isNumber ? placeholders.end() : placeholders.find(token);
        result += found == placeholders.end() ? token : found->second.View();
    }
    return result;
}

// Replaces each placeholder by the name of its atom. If the name is unknown, the placeholder is left unchanged.
CString withNames(std::u16string_view text, const std::vector<VyreAtom>& atoms) {
    CString result;
    for (std::size_t start; (start = text.find(beforeNumber)) != text.npos;) {
        std::u16string_view rest;
        const std::int64_t number = readInteger(text.substr(start + beforeNumber.size()), 10, &rest);
        const bool isPlaceholder = rest.starts_with(behindNumber) && number > 0 && number <= std::ssize(atoms) &&
                                   *atoms[number - 1].name(true);
        result += text.substr(0, isPlaceholder ? start : text.size() - rest.size());
        if (isPlaceholder) {
            result += writtenNameOf(atoms[number - 1]);
            rest.remove_prefix(behindNumber.size());
        }
        text = rest;
    }
    return result += text;
}

}  // namespace

Status VyreAttributeExpr::dwgOutSource(OxDbDwgFiler* filer, int version) const {
    if (version < namesAsAtoms) return filer->writeText(source_);

    FiledSource filed;
    if (filed_) {
        filed = *filed_;
    } else {
        try {
            filed.atoms = builtInNamesIn(*VyreAttrExpressionParseContext(source_).root());
        } catch (const VyreAttrExpression::ParseException&) {
            // A text that isn't a valid expression is filed as it was typed.
        }
        filed.text = withNumbers(source_, filed.atoms);
    }
    filer->writeUInt32(static_cast<std::uint32_t>(filed.atoms.size()));
    for (const VyreAtom atom : filed.atoms) atom.dwgOut(filer, version);
    return filer->writeText(filed.text);
}

Status VyreAttributeExpr::dwgInSource(OxDbDwgFiler* filer, int version) {
    if (version < namesAsAtoms) return filer->readText(source_);

    std::uint32_t count = 0;
    FiledSource filed;
    auto& atoms = filed.atoms;
    for (Status status = filer->readUInt32(count); !status && count; --count) {
        status = atoms.emplace_back().dwgIn(filer, version);
        // Only built-in names are filed as atoms. In a damaged record, a placeholder could repeat a long user-defined
        // name so often that the text fills the memory.
        if (atoms.back().isRuntime()) filer->setFilerStatus(status = Quarn::eFileInternalErr);
    }
    const Status status = filer->readText(filed.text);
    source_ = withNames(filed.text, atoms);
    if (!std::ranges::all_of(atoms, isFoundByName)) filed_ = std::make_shared<FiledSource>(std::move(filed));
    return status;
}

Status VyreAttributeExpr::dwgOut(OxDbDwgFiler* filer, const int& version) const {
    dwgOutSource(filer, version);
    filer->writeUInt32(static_cast<std::uint32_t>(code_.size()));
    if (!code_.empty()) filer->writeBytes(code_.data(), code_.size() * sizeof code_[0]);
    filer->writeDouble(value_);
    return filer->writeUInt32(maxDepth_);
}

Status VyreAttributeExpr::dwgIn(OxDbDwgFiler* filer, const int& version) {
    setSource({});
    value_ = noValue;
    Code code;
    std::uint32_t count = 0, maxDepth = 0;
    dwgInSource(filer, version);
    filer->readUInt32(count);
    if (count > filer->remaining() / sizeof code[0]) filer->setFilerStatus(Quarn::eEndOfFile);
    if (count && !filer->filerStatus()) {
        code.resize(count);
        filer->readBytes(code.data(), count * sizeof code[0]);
    }
    filer->readDouble(value_);
    const Status status = filer->readUInt32(maxDepth);
    setProgram(std::move(code), maxDepth);
    // The ids of users' attributes differ from process to process, so the program must be compiled again from the text.
    // This is impossible if `filed_` is set, because the text then contains unknown names.
    if (steps_ && !filed_ && steps_->readsUserAttribute()) steps_->textToCompile = source_;
    return status;
}
