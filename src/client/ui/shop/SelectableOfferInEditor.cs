using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>Lets developers select the offer under the pointer by shift and the right mouse button. Other clicks work as usual.</summary>
public sealed class SelectableOfferInEditor : Behaviour
{
    private OfferProduct _product = null!;
    private string _productDisplayLocation = "";

    /// <summary>The offer that was selected last, on any page.</summary>
    public static OfferProduct? selectedProduct { get; private set; }
    public static string? selectedProductDisplayLocation { get; private set; }

    public void Init(OfferProduct product, string productDisplayLocation) => (_product, _productDisplayLocation) = (product, productDisplayLocation);

    protected override void OnFrame()
    {
        if (!KeyboardInputUtil.GetKeyDown(Key.RightMouse) || !KeyboardInputUtil.ShiftActive()) return;
        // The offer may be covered by another page.
        if (EventRouter.RaycastAll(Devices.Pointer) is [var top, ..] && top.SceneObject.GetInParents<SelectableOfferInEditor>() == this)
            (selectedProduct, selectedProductDisplayLocation) = (_product, _productDisplayLocation);
    }
}
