/*
 * Turns each open request into a screen: the overload is chosen by the request's type, and the
 * values reach the popup through a SetData callback given to ShowUI. Requests for a single product
 * share OpenProduct.
 */
#include "game/screens/FManager.h"
#include "game/ui/common/ScreenOpeners.h"
#include "game/ui/lobby/charge/UIAPChargePopup.h"
#include "game/ui/shop/OfferPopups.h"
#include "game/ui/shop/UIShopPopup.h"

TaskHandle Open(const OpenShop& request)
{
	return FManager::Instance().ShowUI<UIShopPopup>([request](UIShopPopup& shop) { shop.SetData(request.tab); });
}

template <class Popup>
static TaskHandle OpenProduct(int storeId, const std::function<void()>& onBought)
{
	const StoreRow* product = GameInfo::Instance().GameTable->FindStore(storeId);
	// An unknown store ID opens nothing and returns an empty handle.
	if (!product)
		return {};
	// The callback is copied, as the caller's reference may be gone when the popup is set up; the
	// product is captured as a pointer to the table's row.
	return FManager::Instance().ShowUI<Popup>([product, onBought](Popup& popup) { popup.SetData(*product, onBought); });
}

TaskHandle Open(const OpenItemBuy& request) { return OpenProduct<UIItemBuyPopup>(request.storeId, request.onBought); }

TaskHandle Open(const OpenPackageInfo& request) { return OpenProduct<UIPackageInfoPopup>(request.storeId, request.onBought); }

TaskHandle Open(const OpenPackageSelect& request) { return OpenProduct<UIPackageSelectPopup>(request.storeId, request.onBought); }

TaskHandle Open(const OpenTCashLack& request)
{
	return FManager::Instance().ShowUI<UITCashLackPopup>([request](UITCashLackPopup& popup) { popup.SetData(request.lack); });
}

TaskHandle Open(const OpenAPCharge& request)
{
	return FManager::Instance().ShowUI<UIAPChargePopup>([request](UIAPChargePopup& popup) { popup.SetData(request.mode); });
}
