/// Lets the player pick one of the six languages, for whoever asked. It changes no language itself.
#pragma once

#include "game/screens/FComponent.h"
#include "game/screens/FList.h"
#include "schema/AppEnums.h"

#include <functional>

class UILanguageSelectListSlot : public FSlot
{
	FIELDS(UILanguageSelectListSlot, kSelectObj, kUnSelectObj, kSelectLabel, kUnSelectLabel)
	OPERATIONS(UILanguageSelectListSlot, OnClick_Slot)

public:
	void UpdateListSlot(int index, eLANGUAGE language, bool isSelected, std::function<void(eLANGUAGE)> onClick);

private:
	void OnClick_Slot()
	{
		if (_onClick)
			_onClick(_language);
	}

	Object* kSelectObj = nullptr;
	Object* kUnSelectObj = nullptr;
	Label* kSelectLabel = nullptr;
	Label* kUnSelectLabel = nullptr;
	eLANGUAGE _language = eLANGUAGE::KOR;
	std::function<void(eLANGUAGE)> _onClick;
};

class UILanguageSelectPopup : public FComponent
{
	FIELDS(UILanguageSelectPopup, kLanguageFList)
	OPERATIONS(UILanguageSelectPopup, OnClick_ApplyBtn)

public:
	/// Gets the choice, after the popup has closed. Closing it in any other way reports nothing.
	using OnClickCloseCallBack = std::function<void(eLANGUAGE)>;
	void SetData(eLANGUAGE language, OnClickCloseCallBack callBack);

	void Renewal() override { kLanguageFList->RefreshNotMoveAllItem(); }
	void OnClick_ApplyBtn();

protected:
	void OnAwake() override;

private:
	FList* kLanguageFList = nullptr;
	eLANGUAGE _language = eLANGUAGE::KOR;
	OnClickCloseCallBack _callBack;
};
