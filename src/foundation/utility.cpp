/*
 * Gathers stateless helpers for text, object trees, animations and scripts. The text functions
 * turn UTF-8 into ICU's UTF-16 strings, work there and turn the result back, so their lengths and
 * positions count UTF-16 units, not bytes. The tree functions search by name, downwards or upwards
 * from an object. The pinyin functions share one loop over the characters and differ only in the
 * function that speaks each one; the ICU data behind them is made on first use and then kept.
 */
#include "foundation/utility.h"

#include <unicode/alphaindex.h>
#include <unicode/translit.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>

#include <memory>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/motion/animator.h"
#include "engine/motion/timeline.h"
#include "engine/services/device.h"
#include "engine/ui/list_view.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/scripts/lua_manager.h"

namespace Game {

DESCRIBED(Utility)

namespace {

using icu::UnicodeString;

// Each entry is a single UTF-16 unit, so comparing units is enough. The plain space is among them:
// it takes two places in CalculatePlaces and counts as special in CheckSpecialChar.
constexpr std::u16string_view kPunctuation =
    u"\uFF08\uFF09\u300A\u300B\u2014\uFF1B\u0020\uFF1A\uFF0C\u3002\u3001\u201C\u201D\u2018'<>\uFF01\uFF1F"
    u"\u3010\u3011\u300E\u300F\u300C\u300D\uFE43\uFE44\u3014\u3015\u2026\uFF5E\uFE4F\uFFE5";

UnicodeString Wide(std::string_view text) {
  return UnicodeString::fromUTF8(icu::StringPiece(text.data(), static_cast<int32_t>(text.size())));
}

std::string Narrow(const UnicodeString& text) {
  std::string narrow;
  text.toUTF8String(narrow);
  return narrow;
}

bool IsPunctuation(char16_t unit) {
  return kPunctuation.find(unit) != kPunctuation.npos;
}

// Stops changing its answer at the first match. A null start is logged and gives null, just as
// when nothing fits.
engine::Object* FindFirst(engine::Object* from, const auto& fits) {
  engine::Object* found = nullptr;
  if (!from) {
    engine::LogError("t is null");
    return found;
  }
  from->EachBelow([&](engine::Object& object) {
    if (fits(object.Name())) found = &object;
    return !found;
  });
  return found;
}

/// The reading of one character without its tone; empty when it has none.
std::string Reading(UChar32 character) {
  if (!u_hasBinaryProperty(character, UCHAR_IDEOGRAPHIC)) return "";
  static const std::unique_ptr<icu::Transliterator> spoken = [] {
    UErrorCode status = U_ZERO_ERROR;
    std::unique_ptr<icu::Transliterator> made(icu::Transliterator::createInstance(
        "Han-Latin; NFD; [\\u0300\\u0301\\u0304\\u030C] Remove; NFC", UTRANS_FORWARD, status));
    if (U_FAILURE(status)) engine::LogWarning("no readings of Chinese characters: {}", u_errorName(status));
    return U_FAILURE(status) ? nullptr : std::move(made);
  }();
  if (!spoken) return "";
  UnicodeString text(character);
  spoken->transliterate(text);
  text.findAndReplace(UnicodeString(u'\u00FC'), UnicodeString(u'v'));  // as it is typed
  // An unchanged character means that ICU knows no reading, so the caller keeps the original.
  return text == UnicodeString(character) ? "" : Narrow(text);
}

/// The letter under which a character stands in a Chinese index. The readings above would give it, too, but
/// take a tenth of a second to get ready.
std::string Initial(UChar32 character) {
  if (!u_hasBinaryProperty(character, UCHAR_IDEOGRAPHIC)) return "";
  using Index = icu::AlphabeticIndex;
  static const std::unique_ptr<Index::ImmutableIndex> index = [] {
    UErrorCode status = U_ZERO_ERROR;
    return std::unique_ptr<Index::ImmutableIndex>(
        Index(icu::Locale::getChinese(), status).buildImmutableIndex(status));
  }();
  UErrorCode status = U_ZERO_ERROR;
  const Index::Bucket* page = index ? index->getBucket(index->getBucketIndex(character, status)) : nullptr;
  // The index also has buckets for what lies before, between or after its letters; their labels
  // are no initials.
  if (!page || page->getLabelType() != U_ALPHAINDEX_NORMAL) return "";
  return Narrow(UnicodeString(page->getLabel()).toLower());
}

/// What `speak` has no word for stays as it is.
std::string Spoken(std::string_view text, std::string (*speak)(UChar32)) {
  const UnicodeString wide = Wide(text);
  std::string spoken;
  // Steps by whole characters, so one that takes two UTF-16 units is spoken once and not torn
  // apart.
  for (int32_t i = 0; i < wide.length(); i = wide.moveIndex32(i, 1)) {
    const std::string word = speak(wide.char32At(i));
    spoken += word.empty() ? Narrow(UnicodeString(wide.char32At(i))) : word;
  }
  return spoken;
}

}  // namespace

// Estimates the display width: "Ab" takes 2 places and a Chinese character 2 more. A character
// outside the basic plane also comes to 2, one for each of its halves.
int Utility::CalculatePlaces(std::string_view text) {
  const UnicodeString wide = Wide(text);
  int places = 0;
  for (int32_t i = 0; i < wide.length(); ++i)
    places += (wide[i] >= 0x0800 && wide[i] <= 0x9FA5) || IsPunctuation(wide[i]) ? 2 : 1;
  return places;
}

// Keeps characters until the width is reached, so the last may overshoot: a length of 3 keeps two
// Chinese characters, 4 places. It counts differently from CalculatePlaces, as units outside both
// ranges add nothing. That also keeps surrogate pairs whole, since the first half cannot end the
// loop.
std::string Utility::InterceptPlaces(std::string_view text, int length) {
  const UnicodeString wide = Wide(text);
  int places = 0;
  int32_t end = 0;
  for (; end < wide.length() && places < length; ++end) {
    if (wide[end] >= 0x4E00 && wide[end] <= 0x9FA5) places += 2;
    if (wide[end] <= 0x00FF) places += 1;
  }
  return Narrow(wide.tempSubString(0, end));
}

std::string Utility::Trimmed(std::string_view text) {
  constexpr std::string_view kBlanks = " \t\r\n\v\f";
  constexpr std::string_view kWideBlank = "\u3000";  // of Chinese keyboards
  // Repeats until a pass removes nothing, because both kinds of blanks can be mixed: with a wide
  // blank before a space, the first pass takes the wide one and the second the space. The starting
  // value only lets the loop begin.
  for (size_t before = text.size() + 1; before != text.size();) {
    before = text.size();
    text.remove_prefix(std::min(text.find_first_not_of(kBlanks), text.size()));
    // In a text of blanks alone the search finds nothing, and npos + 1 wraps to 0, which fits the
    // text emptied above.
    text.remove_suffix(text.size() - (text.find_last_not_of(kBlanks) + 1));
    if (text.starts_with(kWideBlank)) text.remove_prefix(kWideBlank.size());
    if (text.ends_with(kWideBlank)) text.remove_suffix(kWideBlank.size());
  }
  return std::string(text);
}

bool Utility::CheckSpecialChar(std::string_view text) {
  const UnicodeString wide = Wide(text);
  for (int32_t i = 0; i < wide.length(); ++i)
    if (IsPunctuation(wide[i])) return true;
  return false;
}

// The unit at `last` is not included, and -1 means up to the end: 1 and 3 cut "bc" out of "abcd".
// ICU pins positions beyond the text to its ends.
std::string Utility::CheckSubstring(std::string_view text, int start, int last) {
  const UnicodeString wide = Wide(text);
  const int end = last == -1 ? wide.length() : last;
  return end <= start ? "" : Narrow(wide.tempSubStringBetween(start, end));
}

std::string Utility::CheckBOM(std::string_view bytes) {
  if (bytes.size() > 3 && bytes.starts_with("\xEF\xBB\xBF")) bytes.remove_prefix(3);
  return std::string(bytes);
}

// Reads the bits from `beg` up to but not including `end`: for 0xAB, 4 and 7 the shift leaves 0xA,
// the mask is 7 and the result 2. Equal bounds give a full mask, thus all bits from `beg` upwards.
// Masking with 31 keeps the shifts below 32, beyond which C++ leaves them undefined.
uint32_t Utility::CheckNumBit(uint32_t src, int beg, int end) {
  return (src >> (beg & 31)) &
         (0xFFFFFFFFu >> ((static_cast<uint32_t>(beg) - static_cast<uint32_t>(end)) & 31));
}

engine::Object* Utility::FindChild(engine::Object* from, std::string_view name) {
  return FindFirst(from, [=](std::string_view own) { return own == name; });
}
engine::Object* Utility::FindChildContain(engine::Object* from, std::string_view part) {
  return FindFirst(from, [=](std::string_view own) { return own.find(part) != own.npos; });
}

// The child's own name is part of the path, the parent's is not; the same object for both gives an
// empty path. If the parent is not above the child, the path begins at the topmost object.
std::string Utility::GetNodeRelativePath(const engine::Object* parent, const engine::Object* child) {
  std::string path;
  for (; child && child != parent; child = child->Parent())
    path = path.empty() ? child->Name() : child->Name() + "/" + path;
  return path;
}

// Climbs from `go` and ticks off the names of the path from last to first; objects with other
// names in between are passed over. For "A/B" it must meet B, then A, and the object above A looks
// up the whole path.
engine::Object* Utility::QueryNodeParent(engine::Object* go, std::string_view path) {
  if (!go) return nullptr;
  std::string_view left = path;  // names not met yet, the last one first
  for (engine::Object* above = go->Parent(); above; above = above->Parent()) {
    if (left.empty()) return above->Find(path);
    const size_t slash = left.rfind('/');
    const std::string_view last = slash == left.npos ? left : left.substr(slash + 1);
    if (above->Name() == last) left = slash == left.npos ? std::string_view() : left.substr(0, slash);
  }
  // Also reached when the first name belonged to a topmost object, which has nothing above it to
  // search from.
  return engine::World::Get().Find(path);
}

float Utility::QueryAnimateTimeByName(const engine::Animator* animator, std::string_view name) {
  if (!animator || !animator->animation) return 0;
  // Only what follows an "@" is compared, so "hero@run" answers to "run". Without an "@", npos + 1
  // wraps to 0 and the whole name counts.
  for (const engine::Animation::State& state : animator->animation->states)
    if (std::string_view(state.name).substr(state.name.find('@') + 1) == name) return state.length;
  return 0;
}

engine::TimelineClip* Utility::QueryClipByName(const engine::TimelinePlayer* timeline,
                                               std::string_view trackName, std::string_view clipName) {
  if (!timeline) return nullptr;
  // A clip goes by the name of its object. Tracks may share a name: the search goes on through all
  // of them until a clip fits.
  for (const engine::TimelinePlayer::Track& track : timeline->Tracks())
    for (engine::TimelineClip* clip : track.clips)
      if (track.name == trackName && clip->Object().Name() == clipName) return clip;
  return nullptr;
}

void Utility::Destroy(engine::Object* obj) {
  if (obj)
    obj->Destroy();
  else
    engine::LogError("obj is null");
}

std::string Utility::ReadPB(std::string_view pbName) {
  const engine::Value bytes =
      AssetBundleManager::Instance().LoadCode("Assets/HotRes/Lua/Proto/" + std::string(pbName));
  if (bytes.IsNull()) engine::LogError("data is null");
  return bytes.ToText();
}

engine::Object* Utility::OnGetItemByIndex(engine::ListView* listView, int i) {
  // The list supplies the item and the script fills it for index `i`; without a list or an item no
  // script is called.
  engine::Object* item = listView ? listView->NewItem("Item") : nullptr;
  if (item) LuaManager::Instance().GetFunction("NoticeUIMgr.InitLeftLoopListItem")(i, item);
  return item;
}

void Utility::OpenURL(std::string_view url) {
  engine::Device::OpenAddress(std::string(url));
}

// Readings follow each other without separators, and other characters stay in place: "中A" gives
// "zhongA".
std::string PinyinTools::GetPinyin(std::string_view text) {
  return Spoken(text, Reading);
}
// Gives one small letter for each Chinese character, so "中A" becomes "zA"; other text keeps its
// case.
std::string PinyinTools::GetFirstPinyin(std::string_view text) {
  return Spoken(text, Initial);
}

}  // namespace Game
