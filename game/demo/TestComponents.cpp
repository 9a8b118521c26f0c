/*
 * Runs small rendering trials: a picture drawn through a mask into a render target, a particle
 * effect that is switched on and played, and objects tilted by their anchor. The mask trial
 * prepares its material on activation and again at each press of J, then shows or hides the
 * picture. The tilted objects take their angle from a UI3DTest above them when the scene starts.
 */
#include "game/demo/TestComponents.h"

#include "engine/device/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/widget/UIRoot.h"
#include "game/characters/events/EffectPlayback.h"
#include "game/screens/UIAssets.h"

// The result is dereferenced at once, so the world must have a camera for the UI layer.
static Camera& UICamera(const World& world) { return *Camera::FindForLayer(world, static_cast<int>(eLayer::UI)); }

void ClippingTest::LoadShader()
{
	// The width follows from the height and the camera's aspect: 720 at 16:9 gives 1280. Rounding
	// keeps a product just below a whole number from losing a pixel.
	const int height = Owner().FindAbove<UIRoot>()->ActiveHeight();
	kTexture->SetSize(static_cast<int>(std::nearbyint(static_cast<float>(height) * UICamera(GetWorld()).Aspect())), height);
	_mat.SetTexture("_MainTex", LoadTexture(kMainTexture));
	_mat.SetVector("_ScreenSize", Vec4(kTexture->Size(), 0, 0));
}

void ClippingTest::OnFrame()
{
	if (!GetWorld().Get<Input>().WentDown(eKey::J))
		return;
	// Comes before StartClipping, which takes the size of a new render target from kTexture.
	LoadShader();
	StartClipping(!_isShown);
}

void ClippingTest::StartClipping(bool show)
{
	_isShown = show;
	SetActive(kTexture, show);
	if (show)
	{
		if (!_renderTexture)
			_renderTexture = std::make_shared<RenderTarget>(kTexture->Width(), kTexture->Height(), false);
		_mat.SetColor("_MainColor", kTexture->GetColor());
		_mat.SetTexture("_MaskTex", LoadTexture(kMaskTexture));
		_mat.SetVector("_MaskPosition", Vec4(UICamera(GetWorld()).WorldToViewport(kPosition->Position()), 0));
		_mat.SetVector("_MaskSize", Vec4(kSize, 0, 0));
		// The target is kept from one showing to the next, so the last picture has to go before
		// the new one is drawn.
		GetWorld().Get<Renderer>().Clear(*_renderTexture);
		GetWorld().Get<Renderer>().DrawOver(*_renderTexture, _mat);
		kTexture->SetTexture(_renderTexture);
	}
	kPanel->Refresh();
}

void ConnectCommonEffect::Play()
{
	// OnCreated has switched this object off, so it is switched on before the effect plays.
	Effect->Owner().SetActive(true);
	Effect->Play();
	GetWorld().Get<EffectTimers>().RegisterStopEff(Effect->Owner(), nullptr);
}

void UI3DTest::DamageTest()
{
	screenEffect->SetActive(true);
	effectCamera->SetActive(true);
}

void UI3DTestObect::OnSceneStart()
{
	const UI3DTest* test = Owner().FindAbove<UI3DTest>();
	const float angle = test != nullptr && test->angle != 0 ? test->angle : 5;
	// Splits the anchor into a row and a column from -1 to 1. Value 5 gives row 0 and column 1,
	// which at 5 degrees turns the object by (0, 5, 0); value 4 gives no tilt.
	const int row = static_cast<int>(anchor) / 3 - 1, column = static_cast<int>(anchor) % 3 - 1;
	Owner().SetLocalEuler({ static_cast<float>(row) * angle, static_cast<float>(column) * angle, 0 });
	Owner().SetLocalPosition({ 0, 0, angle });
}
