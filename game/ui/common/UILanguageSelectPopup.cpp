/*
 * Keeps a provisional choice while the popup is open. A tap on a row stores its language and
 * refreshes the list, which moves the selected look to that row; the apply button then hands the
 * stored language to the callback.
 */
#include "game/ui/common/UILanguageSelectPopup.h"

#include "game/screens/Widgets.h"

void UILanguageSelectListSlot::UpdateListSlot(
	int /*index*/, eLANGUAGE language, bool isSelected, std::function<void(eLANGUAGE)> onClick)
{
	_language = language;
	_onClick = std::move(onClick);
	kSelectObj->SetActive(isSelected);
	kUnSelectObj->SetActive(!isSelected);
	// The key is built from the name of the enum value, as in LANGUAGE_KOR, so a new language
	// needs a text with such a key.
	const std::string& name = Text("LANGUAGE_" + std::string(EnumName(language)));
	kSelectLabel->SetText(name);
	kUnSelectLabel->SetText(name);
}

void UILanguageSelectPopup::OnAwake()
{
	// One row for each value below `_MAX_`; the index of the row is the value of the language, so
	// the enum has to run from 0 without gaps.
	kLanguageFList->Connect([] { return static_cast<size_t>(eLANGUAGE::_MAX_); },
		[this](UILanguageSelectListSlot& row, int index) {
			const auto language = static_cast<eLANGUAGE>(index);
			row.UpdateListSlot(index, language, language == _language, [this](eLANGUAGE chosen) {
				_language = chosen;
				Renewal();
			});
		});
}

void UILanguageSelectPopup::SetData(eLANGUAGE language, OnClickCloseCallBack callBack)
{
	_language = language;
	_callBack = std::move(callBack);
}

void UILanguageSelectPopup::OnClick_ApplyBtn()
{
	CloseUI();
	if (_callBack)
		_callBack(_language);
}
