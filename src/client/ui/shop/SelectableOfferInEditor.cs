using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>Developers pick the offer under the pointer with shift and the right mouse button. All other clicks mean what lies there.</summary>
public sealed class SelectableOfferInEditor : Behaviour
{
    private OfferProduct _product = null!;
    private string _productDisplayLocation = "";

    /// <summary>The one picked last, on whatever page.</summary>
    public static OfferProduct? selectedProduct { get; private set; }
    public static string? selectedProductDisplayLocation { get; private set; }

    public void Init(OfferProduct product, string productDisplayLocation) => (_product, _productDisplayLocation) = (product, productDisplayLocation);

    protected override void OnFrame()
    {
        if (!KeyboardInputUtil.GetKeyDown(Key.RightMouse) || !KeyboardInputUtil.ShiftActive()) return;
        // Another page may lie over it.
        if (EventRouter.RaycastAll(Devices.Pointer) is [var top, ..] && top.SceneObject.GetInParents<SelectableOfferInEditor>() == this)
            (selectedProduct, selectedProductDisplayLocation) = (_product, _productDisplayLocation);
    }
}
