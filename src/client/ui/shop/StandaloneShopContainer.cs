using System.Collections;
using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>Shows a part of the shop on any page, with everything that the configuration puts into it.</summary>
/// <param name="owner">The page or popup, which returns the widgets to the pool before it is filled again.</param>
/// <param name="list">The layout in which the products stand one below the other.</param>
/// <param name="onChanged">Called when a merchant has new products or an offer has appeared or ended. Null to fill the page again.</param>
public sealed class StandaloneShopContainer(IWidgetOwner owner, Component list, MenuSystems? menus, Action? onChanged = null)
{
    private readonly Dictionary<string, SceneObject> _instantiatedObjects = [];
    private readonly RectTransform _place = PlaceIn(list, menus!.Widgets.ProductViewsManager, onChanged ?? menus.Refresh);
    private readonly KoreanPurchaseRefundInfoText _refund = KoreanPurchaseRefundInfoText.Create(list, menus);

    /// <summary>Whether there is something to buy, and not only titles.</summary>
    public bool HasContent => HasOffers || _instantiatedObjects.Values.Any(it => it.Get<ShopProductWidget>() != null);
    public bool HasOffers => _instantiatedObjects.Values.Any(it => it.Get<BaseShopOfferWidget>() != null);

    /// <summary>Shows a part of the shop. Has to be called in the page's <c>Fill</c>.</summary>
    /// <param name="displayLocation">The name of the part, such as "shop_main".</param>
    /// <param name="exceptProductId">A product that is left out, as it is shown elsewhere on the page; null for none.</param>
    public void Show(string displayLocation, string? exceptProductId = null)
    {
        Begin();
        menus!.Widgets.InstantiateDisplayLocation(displayLocation, _place, ignoreLayoutConfig: false, owner, _instantiatedObjects, exceptProductId);
        End();
    }

    /// <summary>Shows a part of the shop by a coroutine, which adds one piece in each frame.</summary>
    public IEnumerator ShowByParts(string displayLocation, string? exceptProductId)
    {
        Begin();
        for (var parts = menus!.Widgets.InstantiatePartsOfDisplayLocation(displayLocation, _place, owner, _instantiatedObjects, exceptProductId); parts.MoveNext();) yield return parts.Current;
        End();
    }

    /// <summary>A product that appears in several parts is found at its first place.</summary>
    private void End()
    {
        if (HasContent) _refund.ShowOrHideIfNecessary();
        HashSet<string> products = [];
        foreach (var (id, it) in _instantiatedObjects)
        {
            if (id.Split('@') is not [var product, _] || products.Add(product)) continue;
            var kind = it.Get<ShopProductWidget>() != null ? nameof(ShopProductWidget) : "Offer";
            KalnViewLogger.Log($"{kind} {product} is visible in multiple display locations.", KalnCore.LogTopic.Store, KalnCore.LogLevel.Warning);
        }
    }

    private static RectTransform PlaceIn(Component list, ProductViewsManager products, Action onChanged)
    {
        var place = Pieces.Stack(list, 36);
        place.SceneObject.Add<ProductsWatcher>().Watch(products, onChanged);
        return place.RectTransform;
    }

    private void Begin()
    {
        _instantiatedObjects.Clear();
        _place.Clear();
        // The products stand below everything that the page has added before.
        _place.SiblingIndex = int.MaxValue;
        _refund.Transform.SiblingIndex = int.MaxValue;
        _refund.Hide();
        menus!.Widgets.ProductViewsManager.Setup();
    }

    /// <summary>Hides the text about refunds until the container is filled again.</summary>
    public void HideRefundInfo() => _refund.Hide();

    /// <returns>Null when the part is empty.</returns>
    public RectTransform? Find(string displayLocation) => _instantiatedObjects.GetValueOrDefault(displayLocation)?.Transform as RectTransform;

    /// <inheritdoc cref="Find(string)"/>
    public RectTransform? Find(ShopProduct product) => FindProduct($"{product.TryGetProductId()}");

    /// <inheritdoc cref="Find(string)"/>
    public RectTransform? FindProduct(string productId) => _instantiatedObjects.FirstOrDefault(it => it.Key.StartsWith($"{productId}@", StringComparison.Ordinal)).Value?.Transform as RectTransform;

    /// <summary>The place from which a bought product flies.</summary>
    public Transform? FindRewardAnimationAnchor(ShopProduct product)
    {
        var place = Find(product);
        return place?.Get<ShopProductWidget>()?.GetRewardAnimationAnchor() ?? place?.Get<BaseShopOfferWidget>()?.GetRewardAnimationAnchorForProduct(product) ?? place;
    }
}

/// <summary>The text about refunds, which Korean law requires wherever something is sold. It leads to the terms of service.</summary>
public sealed class KoreanPurchaseRefundInfoText : Behaviour
{
    private MenuSystems _menus = null!;

    public static KoreanPurchaseRefundInfoText Create(EngineObject parent, MenuSystems menus)
    {
        var text = Pieces.Text("UI/Shop_RefundInfo", "caption.center", parent);
        text.Wrap = true;
        var it = text.SceneObject.Add<KoreanPurchaseRefundInfoText>();
        it._menus = menus;
        text.Tap(it.HandleOnTapped);
        it.Hide();
        return it;
    }

    public void ShowOrHideIfNecessary() => SceneObject.SetActive(_menus.Player.termsOfServiceProgression.IsKoreanInKorea());
    public void Hide() => SceneObject.SetActive(false);
    public void HandleOnTapped() => _menus.viewCommandExecutor.OpenUrl(KalnLocalization.Languages.GetTermsOfServiceUrl());
}

/// <summary>Listens for changes of the products while its place is visible.</summary>
internal sealed class ProductsWatcher : Behaviour
{
    private ProductViewsManager? _products;
    private Action _onChanged = () => { };

    public void Watch(ProductViewsManager products, Action onChanged)
    {
        OnDisabled();
        (_products, _onChanged) = (products, onChanged);
        if (ActiveAndEnabled) OnEnabled();
    }

    protected override void OnEnabled()
    {
        if (_products == null) return;
        OnDisabled();
        _products.OnPlacedProductsRefreshed += _onChanged;
        GlobalEvents.onDebugRefreshStores += _onChanged;
    }

    protected override void OnDisabled()
    {
        if (_products != null) _products.OnPlacedProductsRefreshed -= _onChanged;
        GlobalEvents.onDebugRefreshStores -= _onChanged;
    }
}
