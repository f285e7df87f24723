using Art;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>What the shop puts first: who or what stands on the stage, what comes with it, and its price.</summary>
public sealed class ShopOfferPanel : Behaviour
{
    private const float TileWidth = 138, TileHeight = 142;

    private Fact _time = null!;
    private TextLabel _name = null!, _words = null!;
    private RectTransform _tiles = null!;
    private CostButton _buy = null!;
    private WidgetList<RewardWidget>? _rewards;
    private SceneObject? _thing;
    private string _shownThing = "";
    private double _next;
    private Func<TimeSpan>? _timeLeft;

    public ShopProduct? Product { get; private set; }

    public static ShopOfferPanel Create(EngineObject parent, Action<ShopProduct> onBuy)
    {
        var stack = At(Stack(parent, 12), Align.UpperLeft, 4, 0, 560, 0);
        stack.SceneObject.Add<FitContent>().Height = true;
        stack.ExpandWidth = false;
        var it = stack.SceneObject.Add<ShopOfferPanel>();
        it._time = Fact.Create("clock", "gold", stack).Explain("UI/ShopScreen_Offer_Tooltip_Title", "UI/ShopScreen_Offer_Tooltip_Description");
        it._name = Text("", "display", stack).Rim(5);
        it._words = Text("", "body", stack).Rim().In("gold+30");
        it._tiles = Row(stack, 14).RectTransform;
        it._buy = CostButton.Create("", "button.primary", stack, () => { if (it.Product is { } product) onBuy(product); }, 290, 108);
        it._buy.Breathe();
        return it;
    }

    public void Show(ShopProduct? product, UserProgression player, IWidgetOwner owner, PageStage stage)
    {
        Product = product;
        SceneObject.SetActive(product != null);
        if (product == null) return;
        List<PossibleReward> rewards = product.TryGetReward() is { } own ? [new() { Reward = own, MinAmount = own.Amount, MaxAmount = own.Amount }]
            : product.TryGetPossibleRewards(player.productsProgression, player.LootProgression) ?? [];
        var hero = product is ChestShopProduct ? null : rewards.Select(it => it.Reward.HeroOf()).FirstOrDefault(it => it != null);
        ShowOnStage(stage, hero, product);
        if (hero != null) _name.Say(KalnLocalization.Units.UnitShortNameTerm(hero));
        else _name.Say(product.localizationKey ?? "UI/Tabs_Shop");
        _words.Say(hero != null ? "UI/ShopScreen_Offer_Hero" : "UI/ShopScreen_Offer_Chest");
        _rewards ??= new(owner, _tiles, TileWidth, TileHeight);
        foreach (var reward in rewards.Take(3)) _rewards.Add().Show(reward, default);
        var (type, amount) = product switch
        {
            OfferProduct { cost: { } cost } => (cost.resourceType, cost.amount),
            IngameCurrencyShopProduct priced => (priced.costType, (int)priced.costAmount),
            _ => default,
        };
        var price = amount == 0 ? new("", "", 0) : Cost.Of(new(type, amount), player.resourceProgression);
        // Gold is what can be done now.
        _buy.Look(price.IsThere ? "button.primary" : "button.info");
        _buy.Breathe(price.IsThere ? 0.02f : 0);
        if (amount == 0)
        {
            _buy.Words.Say("UI/ShopProductWidget_FreeCost");
            _buy.Show();
        }
        else _buy.Show(price);
        _buy.Words.SceneObject.SetActive(amount == 0);
        _timeLeft = product switch
        {
            OfferProduct offer => () => player.productsProgression.GetTimeLeftForOffer(offer.offerProductId),
            MerchantShopProduct { merchantId: { } merchant } => () => player.productsProgression.GetReplacementTimeForMerchant(merchant) is { } until
                ? TimeSpan.FromMilliseconds(Math.Max(0, until.ToLong() - player.TimeSource.GetServerTime().ToLong())) : TimeSpan.Zero,
            _ => null,
        };
        _time.SceneObject.SetActive(_timeLeft != null);
        _next = 0;
        OnFrame();
    }

    /// <summary>In a wide window it stands below, where the hero leaves room.</summary>
    public void Arrange(bool isWide) => this.Place(isWide ? Align.LowerLeft : Align.UpperLeft, 4, isWide ? 12 : 0);

    protected override void OnFrame()
    {
        if (_timeLeft == null || Clock.RealNow < _next) return;
        _next = Clock.RealNow + 1;
        _time.Say(false, TimeStringUtil.GetPrimaryTimeLeft(_timeLeft()));
    }

    private void ShowOnStage(PageStage stage, string? hero, ShopProduct product)
    {
        stage.Show(hero != null ? [(hero, false)] : []);
        var thing = hero != null ? "" : "chest";
        if (thing == _shownThing) return;
        _shownThing = thing;
        if (_thing != null) Destroy(_thing);
        _thing = null;
        if (thing == "") return;
        _thing = ThingArt.Model(thing, Theme.Color(ChestLook.ColorOf(product.icon)));
        _thing.Transform.SetParent(stage.Transform, false);
        (_thing.Transform.LocalScale, _thing.Transform.LocalAngles) = (new(1.5f), new(0, 204, 0));
    }
}
