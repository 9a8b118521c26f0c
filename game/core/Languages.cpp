/*
 * Switches the game's language in two steps: the tables are read into FLocalizeString, and then
 * ShowLanguage gives the interface its language code, font size and text lookup.
 * InitLocalize_Title does this at once, while InitLocalize is a task that first waits for the
 * game's table.
 */
#include "game/core/Languages.h"

#include "engine/widget/UIKit.h"
#include "game/base/Application.h"
#include "game/base/FLocalizeString.h"

/// The same languages as fonts and line breaks know them.
static const char* CodeOf(eLANGUAGE language)
{
	switch (language)
	{
	case eLANGUAGE::KOR:
		return "ko";
	case eLANGUAGE::JPN:
		return "ja";
	case eLANGUAGE::CHS:
		return "zh-Hans";
	case eLANGUAGE::CHT:
		return "zh-Hant";
	case eLANGUAGE::ESP:
		return "es";
	case eLANGUAGE::ENG:
	case eLANGUAGE::_MAX_:
		break;
	}
	return "en";
}

/// Everything on the screen follows.
static void ShowLanguage(eLANGUAGE language)
{
	const std::vector<int>& sizes = Application::Instance().ConfigData._listLocalizeFontSize;
	const auto index = static_cast<size_t>(language);
	UIKit& kit = World::Current().Get<UIKit>();
	// A language beyond the end of the configured list gets 0: with three sizes, that is any index
	// from 3 on.
	kit.SetLanguage(CodeOf(language), index < sizes.size() ? sizes[index] : 0);
	// Looks the singleton up at each call and holds no table, so it finds the texts that are
	// loaded at that time.
	kit.SetTexts([](std::string_view key) { return FLocalizeString::Instance().GetText_Label(key); });
}

bool InitLocalize_Title(eLANGUAGE language)
{
	const bool found = FLocalizeString::Instance().InitLocalize_Title(language, TextSource::Instance().LoadTitle().get());
	// Done even when the title texts were not found; only the result tells the caller.
	ShowLanguage(language);
	return found;
}

Task InitLocalize(eLANGUAGE language, bool titleStrLoad)
{
	FLocalizeString& texts = FLocalizeString::Instance();
	// Held here by a shared pointer, so the table stays alive until its texts have been taken over
	// below.
	const std::shared_ptr<const StringTable> table = co_await TextSource::Instance().LoadGame();
	if (titleStrLoad)
		texts.InitLocalize_Title(language, TextSource::Instance().LoadTitle().get());
	texts.InitLocalize(language, table.get());
	ShowLanguage(language);
}

const SpriteAtlas* GetUIAtlas(std::string_view name)
{
	return World::Current().Get<UIKit>().FindAtlas(FLocalizeString::Instance().GetAtlasName(name));
}
