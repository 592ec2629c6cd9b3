/*
 * Checks that a text is well-formed XML, without building a tree, and reports the first error with
 * its byte position. SyntaxCheck moves one position, m_at, forward through the text: Document
 * handles what surrounds the root, RootElement what is in it, and smaller methods each consume one
 * construct. Open elements and declared prefixes are kept on two stacks that grow and shrink
 * together. Errors are thrown as XmlError and turned into a return value by Run. PlaceOf converts
 * a byte position to line and column.
 */
#include "platform/xml/syntax.h"

#include <algorithm>
#include <array>
#include <unordered_set>
#include <vector>

#include "platform/xml/dom.h"

namespace {

enum CharacterClass : unsigned char {
    kBlank = 1,
    kNameStart = 2,
    kName = 4,
    kPlain = 8,  // neither markup nor forbidden, in a text as well as in a value with either quote
};

// Builds the table in layers, so the order of the loops matters: everything from 0x20 up is plain,
// then markup characters lose that and blanks gain a flag, then name flags are added. 'a' ends as
// 8+2+4 = 14, '-' as 8+4 = 12 and '<' as 0.
constexpr std::array<unsigned char, 256> MakeClasses() {
    std::array<unsigned char, 256> classes{};
    for (int c = 0x20; c < 256; ++c) classes[c] = kPlain;
    for (const unsigned char c : {'<', '&', '"', '\''}) classes[c] = 0;
    for (const unsigned char c : {' ', '\t', '\n', '\r'}) classes[c] = kPlain | kBlank;
    for (int c = 0; c < 256; ++c) {
        // Bytes from 0x80 up are parts of longer UTF-8 characters and all count as letters, so
        // names in other scripts pass without being decoded.
        const bool letter =
            (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_' || c == ':' || c >= 0x80;
        if (letter) classes[c] |= kNameStart | kName;
        if ((c >= '0' && c <= '9') || c == '-' || c == '.') classes[c] |= kName;
    }
    return classes;
}

constexpr auto kClasses = MakeClasses();

bool Is(char c, CharacterClass wanted) {
    // The cast is needed because char may be signed, and a byte such as 0xC3 would become a
    // negative index.
    return kClasses[static_cast<unsigned char>(c)] & wanted;
}

// Accepts "a" and "p:a", but not ":a", "a:" or "p:a:b".
bool HasGoodColon(std::string_view name) {
    const std::size_t colon = name.find(':');
    return colon == std::string_view::npos ||
           (colon > 0 && colon + 1 < name.size() && name.find(':', colon + 1) == std::string_view::npos);
}

class SyntaxCheck {
public:
    explicit SyntaxCheck(std::string_view text) : m_text(text) {}

    std::optional<XmlError> Run() {
        try {
            Document();
            return std::nullopt;
        } catch (XmlError& error) {
            return std::move(error);
        }
    }

private:
    // One entry for each start tag that still waits for its end tag.
    struct OpenElement {
        std::string_view name;
        std::size_t prefixes;  // how many were declared outside it
    };

    [[noreturn]] void Fail(std::size_t position, std::string reason) {
        throw XmlError{XML_E_NOT_WELL_FORMED, position, std::move(reason)};
    }
    [[noreturn]] void Fail(std::string reason) { Fail(m_at, std::move(reason)); }

    bool AtEnd() const { return m_at >= m_text.size(); }
    bool At(char c) const { return m_at < m_text.size() && m_text[m_at] == c; }
    bool At(std::string_view text) const { return m_text.substr(m_at, text.size()) == text; }

    // Returns whether there was a blank at all, which StartTag needs to tell attributes apart.
    bool SkipBlanks() {
        const std::size_t from = m_at;
        while (!AtEnd() && Is(m_text[m_at], kBlank)) ++m_at;
        return m_at > from;
    }

    void Document() {
        // The blank tells the declaration from an instruction such as "<?xml-stylesheet", which is
        // left to Markup.
        if (At("<?xml") && m_text.size() > 5 && Is(m_text[5], kBlank))
            Skip("?>", "The XML declaration is not closed.");
        bool hasRoot = false;
        while (SkipBlanks(), !AtEnd()) {
            if (!At('<')) Fail("Text is not allowed outside of the root element.");
            // Comments and instructions may stand before and after the root, so only an element
            // goes on to the test below.
            if (!Markup()) continue;
            if (hasRoot) Fail("Only one root element is allowed.");
            hasRoot = true;
            RootElement();
        }
        if (!hasRoot) Fail("The root element is missing.");
    }

    // Skips a comment or instruction. True when an element begins here.
    bool Markup() {
        if (At("<!--")) {
            const std::size_t from = m_at;
            // Goes past the opening first, so that its own dashes cannot close the comment:
            // "<!-->" is not a whole comment.
            m_at += 4;
            Skip("--", "The comment is not closed.");
            // The first "--" must be the end. Skip has already passed it, so the error points two
            // bytes back.
            if (!At('>')) Fail(m_at - 2, "'--' is not allowed inside a comment.");
            ++m_at;
            CheckCharacters(from);
        } else if (At("<?")) {
            m_at += 2;
            const std::size_t from = m_at;
            const std::string_view target = Name();
            // Setting bit 0x20 makes ASCII letters lower case, so "XML" and "Xml" are refused as
            // well.
            if (target.size() == 3 && (target[0] | 0x20) == 'x' && (target[1] | 0x20) == 'm' &&
                (target[2] | 0x20) == 'l')
                Fail(from, "The XML declaration must stand at the very start.");
            Skip("?>", "The processing instruction is not closed.");
            CheckCharacters(from);
        } else if (At("<!DOCTYPE")) {
            Fail("A document type is not allowed.");
        } else {
            return true;
        }
        return false;
    }

    // Uses m_open instead of recursion, so nesting does not use up the call stack. For "<a/>"
    // StartTag also closes the element and the loop never runs.
    void RootElement() {
        StartTag();
        while (!m_open.empty()) {
            // Afterwards the position is at a '<' or at the end, which the branches below rely on.
            Text();
            if (AtEnd()) Fail("The element " + Quoted(m_open.back().name) + " is not closed.");
            if (At("</")) {
                EndTag();
            } else if (At("<![CDATA[")) {
                const std::size_t from = m_at;
                Skip("]]>", "The CDATA section is not closed.");
                CheckCharacters(from);
            } else if (Markup()) {
                StartTag();
            }
        }
    }

    void StartTag() {
        const std::size_t start = m_at++;
        const std::string_view name = Name();
        // Tested before the element is added, so there are never more than kMaxXmlDepth open ones.
        if (m_open.size() >= kMaxXmlDepth) Fail(start, "The elements are nested too deeply.");
        // The count is taken before the attributes are read, so that prefixes declared in this tag
        // belong to this element and go with it.
        m_open.push_back({name, m_prefixes.size()});
        m_attributes.clear();
        while (true) {
            const bool apart = SkipBlanks();
            if (AtEnd()) Fail(start, "The tag is not closed.");
            if (At('>') || At('/')) break;
            // Catches a="1"b="2". The tag's end is tested first, as it needs no blank before it.
            if (!apart) Fail("A blank is missing before the attribute.");
            Attribute();
        }
        // Prefixes are checked only after all attributes are read, because a tag may use a prefix
        // that it declares itself, as in <p:a xmlns:p="u">.
        CheckPrefix(name);
        CheckAttributes();
        if (At('/')) {
            ++m_at;
            // An empty element ends here. This must come after the checks above, as Close drops
            // the prefixes that the tag declared.
            Close();
        }
        if (!At('>')) Fail("'>' is missing.");
        ++m_at;
    }

    void EndTag() {
        const std::size_t start = m_at;
        m_at += 2;
        const std::string_view name = Name();
        // An element is open whenever this runs, because RootElement calls it only while m_open is
        // not empty.
        if (name != m_open.back().name)
            Fail(start, "The end tag " + Quoted(name) + " does not match the start tag " +
                            Quoted(m_open.back().name) + ".");
        SkipBlanks();
        if (!At('>')) Fail("'>' is missing.");
        ++m_at;
        Close();
    }

    void Close() {
        // Must come before pop_back, which removes the count. With 2 prefixes outside and 3
        // declared in the element, 5 shrink back to 2.
        m_prefixes.resize(m_open.back().prefixes);
        m_open.pop_back();
    }

    // The result is a view into m_text, not a copy, and PositionOf depends on that.
    std::string_view Name() {
        const std::size_t from = m_at;
        if (AtEnd() || !Is(m_text[m_at], kNameStart)) Fail("A name is expected.");
        while (!AtEnd() && Is(m_text[m_at], kName)) ++m_at;
        const std::string_view name = m_text.substr(from, m_at - from);
        if (!HasGoodColon(name)) Fail(from, "The name " + Quoted(name) + " has a misplaced colon.");
        return name;
    }

    void Attribute() {
        const std::string_view name = Name();
        SkipBlanks();
        if (!At('=')) Fail("'=' is missing after the attribute " + Quoted(name) + ".");
        ++m_at;
        SkipBlanks();
        if (!At('"') && !At('\''))
            Fail("The value of the attribute " + Quoted(name) + " must stand in quotes.");
        const char quote = m_text[m_at++];
        const std::size_t from = m_at;
        // The other kind of quote is an ordinary character here. Character stops before any quote,
        // so the closing one cannot be overrun.
        while (!At(quote)) {
            if (AtEnd()) Fail(from, "The value of the attribute " + Quoted(name) + " is not closed.");
            if (At('<')) Fail("'<' is not allowed in the value of an attribute.");
            Character();
        }
        const std::string_view value = m_text.substr(from, m_at - from);
        ++m_at;
        // Namespace declarations are listed too, so declaring the same prefix twice in a tag is
        // found as a repeated attribute.
        m_attributes.push_back(name);
        if (PrefixOf(name) == "xmlns") {
            if (value.empty()) Fail(from, "A prefix cannot be declared for no namespace.");
            // Cuts off "xmlns:", six characters. A plain "xmlns" has no prefix and does not get
            // here, so its value may be empty.
            m_prefixes.push_back(name.substr(6));
        }
    }

    void CheckAttributes() {
        // Comparing each name with those before it takes at most 120 comparisons for 16 attributes
        // and no allocation. Beyond that a set keeps the cost from growing with the square of the
        // count.
        constexpr std::size_t kFew = 16;
        std::unordered_set<std::string_view> seen;
        for (std::size_t i = 0; i < m_attributes.size(); ++i) {
            const std::string_view name = m_attributes[i];
            const auto before = m_attributes.begin() + static_cast<std::ptrdiff_t>(i);
            const bool twice = m_attributes.size() <= kFew
                                   ? std::find(m_attributes.begin(), before, name) != before
                                   : !seen.insert(name).second;
            if (twice) Fail(PositionOf(name), "The attribute " + Quoted(name) + " stands twice.");
            CheckPrefix(name);
        }
    }

    void CheckPrefix(std::string_view name) {
        const std::string_view prefix = PrefixOf(name);
        // Names without a prefix and these two reserved prefixes need no declaration.
        if (prefix.empty() || prefix == "xmlns" || prefix == "xml") return;
        // Searches from the innermost declaration outwards. Only whether the prefix exists matters
        // here, not what it stands for.
        if (std::find(m_prefixes.rbegin(), m_prefixes.rend(), prefix) != m_prefixes.rend()) return;
        Fail(PositionOf(name), "The prefix " + Quoted(prefix) + " is not declared.");
    }

    void Text() {
        while (!AtEnd() && !At('<')) Character();
    }

    // One character or reference of a text or value, and the plain ones that follow.
    void Character() {
        if (At('&')) {
            Reference();
        } else if (static_cast<unsigned char>(m_text[m_at]) < 0x20 && !Is(m_text[m_at], kBlank)) {
            Fail("A control character is not allowed.");
        } else {
            // Takes one character even if it is not plain, such as a quote in a text, so every
            // call moves forward. Callers make sure that this is neither the end nor a '<'.
            ++m_at;
        }
        while (!AtEnd() && Is(m_text[m_at], kPlain)) ++m_at;
    }

    void Reference() {
        const std::size_t from = m_at;
        // Looks for the ';' only within 32 bytes from the '&', so a text with many stray '&' is
        // not searched to its end for each one.
        const std::size_t end = m_text.substr(0, from + 32).find(';', from);
        const std::string_view name =
            end == std::string_view::npos ? std::string_view() : m_text.substr(from + 1, end - from - 1);
        const bool known = name.starts_with('#') ? IsXmlCharacter(NumberOf(name.substr(1)))
                                                 : name == "amp" || name == "lt" || name == "gt" ||
                                                       name == "quot" || name == "apos";
        if (!known) Fail("An undeclared entity or a '&' of its own is not allowed.");
        // `end` is a real position here, since without a ';' the name is empty and has already
        // failed.
        m_at = end + 1;
    }

    // The character of a numeric reference; 0, which is never allowed, for anything else.
    static char32_t NumberOf(std::string_view digits) {
        const bool hex = digits.starts_with('x');
        if (hex) digits.remove_prefix(1);
        char32_t value = 0;
        for (const char c : digits) {
            const int lower = c | 0x20;
            const int digit = c >= '0' && c <= '9'                  ? c - '0'
                              : hex && lower >= 'a' && lower <= 'f' ? lower - 'a' + 10
                                                                    : -1;
            if (digit < 0) return 0;
            value = value * (hex ? 16 : 10) + static_cast<char32_t>(digit);
            // Tested after every digit, which also prevents overflow: the largest value kept,
            // 0x10FFFF, times 16 plus 15 still fits in 32 bits. Leading zeros do no harm.
            if (value > 0x10FFFF) return 0;
        }
        return value;
    }

    // Moves past the next `end`, searching from the current position. If there is none, the error
    // is placed where the search began.
    void Skip(std::string_view end, const char* missing) {
        const std::size_t found = m_text.find(end, m_at);
        if (found == std::string_view::npos) Fail(missing);
        m_at = found + end.size();
    }

    // What was skipped unread must not hold control characters either.
    void CheckCharacters(std::size_t from) {
        for (std::size_t i = from; i < m_at; ++i) {
            if (static_cast<unsigned char>(m_text[i]) < 0x20 && !Is(m_text[i], kBlank))
                Fail(i, "A control character is not allowed.");
        }
    }

    // Works by pointer difference, so `part` must be a view into m_text. A copy of the same name
    // would give a meaningless number.
    std::size_t PositionOf(std::string_view part) const {
        return static_cast<std::size_t>(part.data() - m_text.data());
    }

    // The stacks below hold views into this text, so it must stay unchanged while the check runs.
    const std::string_view m_text;
    std::size_t m_at = 0;
    std::vector<OpenElement> m_open;
    std::vector<std::string_view> m_prefixes;    // declared by the open elements
    std::vector<std::string_view> m_attributes;  // of the tag that is being read
};

}  // namespace

std::optional<XmlError> CheckXmlSyntax(std::string_view text) {
    return SyntaxCheck(text).Run();
}

// Tests the whole string, where Name stops at the first character that does not fit: "a b" is
// refused here.
bool IsXmlName(std::string_view name) {
    return !name.empty() && Is(name[0], kNameStart) &&
           std::ranges::all_of(name, [](char c) { return Is(c, kName); }) && HasGoodColon(name);
}

// Lines and columns start at 1. A position past the end gives the place after the last character.
XmlPlace PlaceOf(std::string_view text, std::size_t position) {
    XmlPlace place{1, 1};
    for (std::size_t i = 0; i < std::min(position, text.size()); ++i) {
        const auto c = static_cast<unsigned char>(text[i]);
        if (c == '\n' || (c == '\r' && !text.substr(i + 1).starts_with('\n'))) {
            ++place.line;
            place.column = 1;
        } else if ((c & 0xC0) != 0x80) {
            // Columns count UTF-16 units: continuation bytes add nothing, and a character of four
            // bytes, which begins at 0xF0 or above, adds 2 for its surrogate pair.
            place.column += c >= 0xF0 ? 2 : 1;
        }
    }
    return place;
}
