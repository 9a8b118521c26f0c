/*
 * Builds the address of one of the game's web pages. The type picks a list in the configuration,
 * the list gives the base, and the language and the type decide what is appended to it. An empty
 * result means that there is no address.
 */
#include "game/base/FLocalizeString.h"
#include "game/state/GameInfo.h"

static const std::vector<std::string>* AddressesOf(const GameConfig& config, eWebURLType type)
{
	switch (type)
	{
	case eWebURLType::Notice:
		return &config.WebNotice;
	case eWebURLType::NoticeLobby:
		return &config.WebNoticeLobby;
	case eWebURLType::Questions:
		return &config.WebQuestions;
	case eWebURLType::Terms:
		return &config.WebTerms;
	case eWebURLType::Coupon:
		return &config.WebCoupon;
	default:
		return nullptr;
	}
}

std::string GameInfo::GetWebURL(eWebURLType type) const
{
	const std::vector<std::string>* addresses = AddressesOf(GameConfig, type);
	if (!addresses || addresses->empty())
		return {};
	// The first entry is that of test builds; where there is only one, it serves both.
	const std::string& base = addresses->size() > 1 ? (*addresses)[1] : addresses->front();

	if (base.empty())
		return {};

	eLANGUAGE language = Texts.Language();
	// Terms exist in these three languages only. Every other language falls back to English, which
	// has to happen before the index is taken.
	const bool hasTerms = language == eLANGUAGE::KOR || language == eLANGUAGE::JPN || language == eLANGUAGE::ENG;
	if (type == eWebURLType::Terms && !hasTerms)
		language = eLANGUAGE::ENG;
	// A language beyond the list appends nothing, so the bare base is used.
	const auto index = static_cast<size_t>(language);
	const std::string page =
		base + (index < GameConfig.WebLanguageAddrList.size() ? GameConfig.WebLanguageAddrList[index] : std::string());

	if (type == eWebURLType::Terms)
		return page + ".html";
	return type == eWebURLType::Coupon ? page + "&uuid=" + std::to_string(UserData.UUID) : page;
}
