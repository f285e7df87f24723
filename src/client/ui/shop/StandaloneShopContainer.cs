using System.Collections;
using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>A part of the shop, with all that the configuration puts into it, for whatever page has one.</summary>
/// <param name="owner">Gives the widgets back before the page is filled anew.</param>
/// <param name="list">All stand in it one below the other.</param>
/// <param name="onChanged">Shows it anew when a merchant has new goods, or an offer has come or gone. By default the page does.</param>
public sealed class StandaloneShopContainer(IWidgetOwner owner, Component list, MenuSystems? menus, Action? onChanged = null)
{
    private readonly Dictionary<string, SceneObject> _instantiatedObjects = [];
    private readonly RectTransform _place = PlaceIn(list, menus!.Widgets.ProductViewsManager, onChanged ?? menus.Refresh);
    private readonly KoreanPurchaseRefundInfoText _refund = KoreanPurchaseRefundInfoText.Create(list, menus);

    /// <summary>Something to buy, not only names of shelves.</summary>
    public bool HasContent => HasOffers || _instantiatedObjects.Values.Any(it => it.Get<ShopProductWidget>() != null);
    public bool HasOffers => _instantiatedObjects.Values.Any(it => it.Get<BaseShopOfferWidget>() != null);

    /// <summary>Belongs into the page's <c>Fill</c>.</summary>
    /// <param name="displayLocation">Such as "shop_main".</param>
    /// <param name="exceptProductId">Is shown elsewhere on the page.</param>
    public void Show(string displayLocation, string? exceptProductId = null)
    {
        Begin();
        menus!.Widgets.InstantiateDisplayLocation(displayLocation, _place, ignoreLayoutConfig: false, owner, _instantiatedObjects, exceptProductId);
        End();
    }

    /// <summary>The same in a routine: each frame brings one of the parts that stand below each other.</summary>
    public IEnumerator ShowByParts(string displayLocation, string? exceptProductId)
    {
        Begin();
        for (var parts = menus!.Widgets.InstantiatePartsOfDisplayLocation(displayLocation, _place, owner, _instantiatedObjects, exceptProductId); parts.MoveNext();) yield return parts.Current;
        End();
    }

    /// <summary>Whoever looks for a product finds the first.</summary>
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
        // Behind what the page has filled before.
        _place.SiblingIndex = int.MaxValue;
        _refund.Transform.SiblingIndex = int.MaxValue;
        _refund.Hide();
        menus!.Widgets.ProductViewsManager.Setup();
    }

    /// <summary>Until it is filled anew.</summary>
    public void HideRefundInfo() => _refund.Hide();

    /// <returns>None when nothing lies there.</returns>
    public RectTransform? Find(string displayLocation) => _instantiatedObjects.GetValueOrDefault(displayLocation)?.Transform as RectTransform;

    /// <inheritdoc cref="Find(string)"/>
    public RectTransform? Find(ShopProduct product) => FindProduct($"{product.TryGetProductId()}");

    /// <inheritdoc cref="Find(string)"/>
    public RectTransform? FindProduct(string productId) => _instantiatedObjects.FirstOrDefault(it => it.Key.StartsWith($"{productId}@", StringComparison.Ordinal)).Value?.Transform as RectTransform;

    /// <summary>From here flies what was bought.</summary>
    public Transform? FindRewardAnimationAnchor(ShopProduct product)
    {
        var place = Find(product);
        return place?.Get<ShopProductWidget>()?.GetRewardAnimationAnchor() ?? place?.Get<BaseShopOfferWidget>()?.GetRewardAnimationAnchorForProduct(product) ?? place;
    }
}

/// <summary>In Korea players have to be told, wherever something is sold, how a purchase is taken back. The terms of service say it.</summary>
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

/// <summary>Listens for as long as its place can be seen.</summary>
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
