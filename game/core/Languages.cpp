#include "game/core/Languages.h"

#include "engine/widget/UIKit.h"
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

bool InitLocalize_Title(eLANGUAGE language)
{
	World::Current().Get<UIKit>().SetLanguage(CodeOf(language));
	return FLocalizeString::Instance().InitLocalize_Title(language, TextSource::Instance().LoadTitle().get());
}

Task InitLocalize(eLANGUAGE language, bool titleStrLoad)
{
	const std::shared_ptr<const StringTable> texts = co_await TextSource::Instance().LoadGame();
	if (titleStrLoad)
		InitLocalize_Title(language);
	World::Current().Get<UIKit>().SetLanguage(CodeOf(language));
	FLocalizeString::Instance().InitLocalize(language, texts.get());
}

const SpriteAtlas* GetUIAtlas(std::string_view name)
{
	return World::Current().Get<UIKit>().FindAtlas(FLocalizeString::Instance().GetAtlasName(name));
}
