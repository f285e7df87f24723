using Art;
using Engine;
using KalnMeta;

namespace KalnClient;

public static class ObjectExtensions
{
    /// <summary>Makes <c>?.</c> and <c>??</c> treat a destroyed object as missing.</summary>
    public static T? NullIfDestroyed<T>(this T? t) where T : EngineObject => t == null ? null : t;
}

public static class ComponentExtensions
{
    /// <summary>The component of this class on the same object or on the nearest one above it.</summary>
    public static T? GetComponentInParentsIncludingInactive<T>(this Component? component) where T : class =>
        component == null ? null : component.GetInParents<T>(inactive: true);
}

public static class ImageExtensions
{
    private const string DefaultShader = "UI/Default";

    public static bool IsUsingDefaultMaterial(this Image image) => HasDefaultMaterial(image);
    public static bool IsUsingDefaultMaterial(this RawImage rawImage) => HasDefaultMaterial(rawImage);

    /// <summary>Shows the picture of a chest of this type.</summary>
    public static void ShowChestImage(this Image image, string? chestType, bool isOpen = false) =>
        image.Sprite = (isOpen ? KalnVisuals.Configuration?.EmptyChestSprite : null) ?? ThingArt.Get(isOpen ? "chest.open" : "chest", ChestLook.ColorOf(chestType));

    public static void ShowChestImage(this Image image, ChestId chestId, IProductProgression productProgression, bool isOpen = false) =>
        image.ShowChestImage(productProgression.GetChestType(chestId), isOpen);

    private static bool HasDefaultMaterial(Graphic graphic) => graphic.Material == null || graphic.Material.Shader.Name == DefaultShader;
}

public static class GameObjectExtensions
{
    /// <summary>Activates or deactivates all objects of a list, which may be null.</summary>
    public static void SetActive(this IEnumerable<SceneObject>? objects, bool active)
    {
        foreach (var it in objects ?? []) it.SetActive(active);
    }

    /// <summary>
    /// Takes the colours out of all pictures of an object and of those below it, or gives them back. Pictures with a material of their own keep it, unless a <see cref="CustomUIShaderGreyScaler"/> has a grey one for them. Widgets of a pool need their colours back before they are returned.
    /// </summary>
    public static void ShowAllChildrenAsGreySlow(this SceneObject gameObject, bool showAsGrey)
    {
        foreach (var graphic in gameObject.GetInChildren<Graphic>(inactive: true))
            if (graphic is Image image && image.IsUsingDefaultMaterial() || graphic is RawImage raw && raw.IsUsingDefaultMaterial() || graphic.Material == KalnVisuals.GetUIGreyScaleMaterial())
                graphic.Material = showAsGrey ? KalnVisuals.GetUIGreyScaleMaterial() : null;
            else if (graphic.Get<CustomUIShaderGreyScaler>() is { } scaler) scaler.SetGreyScale(showAsGrey);
    }
}
