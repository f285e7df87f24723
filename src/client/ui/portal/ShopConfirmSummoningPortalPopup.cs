using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<ShopConfirmSummoningPortalPopup> confirmSummoningPortal => field ??= Create<ShopConfirmSummoningPortalPopup>();
}

/// <summary>What a purchase at the portal needs of the popup that asked for it.</summary>
public interface IShopConfirmSummoningPortalPopup
{
    void UpdateCosts(string portalId, bool hasDecoration, List<ResourceAmount> costs, SummoningPortalAffordability affordability);
    void Hide();
    void AnimateHide();
}

/// <summary>Asks before tokens or gems are spent on a summon.</summary>
public sealed class ShopConfirmSummoningPortalPopup : PanelPopup, IShopConfirmSummoningPortalPopup
{
    internal const string ConfirmButton = "Confirm summon";

    /// <summary>Whoever taps twice on the way here has not read the price yet.</summary>
    private const float LockedSeconds = 0.4f;

    private TextLabel _title = null!, _description = null!, _tokens = null!;
    private Image _blocks = null!;
    private SummoningPortalBoostBanner _booster = null!;
    private CostButton _cost = null!;
    private Action<bool>? _onConfirm;
    private Action<SceneObject>? _onInfo;
    private Action? _onGetTokens;
    private string? _descriptionKey;
    private string _portalId = "";
    private double _openFrom;

    /// <param name="hasPortalDecoration">It is a summon of many.</param>
    /// <param name="titleKey">None for that of the portal, as the description.</param>
    /// <param name="onConfirmCallback">Whether the player wants to see who comes, or only the list.</param>
    public void Show(
        string portalId, bool hasPortalDecoration, List<ResourceAmount> cost, SummoningPortalAffordability affordability, int summoningTokenAmount, Action<bool> onConfirmCallback,
        Action<SceneObject> onInfoTapped, Action onGetTokensClicked, string? titleKey = null, string? descriptionKey = null)
    {
        (_portalId, _onConfirm, _onInfo, _onGetTokens) = (portalId, onConfirmCallback, onInfoTapped, onGetTokensClicked);
        _title.Say(titleKey ?? KalnLocalization.Ui.SummoningPortalTerm(portalId, hasPortalDecoration, "confirmationDecoration"));
        _descriptionKey = descriptionKey;
        _blocks.Sprite = Art.ThingArt.Get("block", hasPortalDecoration ? "legendary" : "epic");
        _tokens.Say("UI/Portal_Tokens", ("AMOUNT", Numbers.Write(summoningTokenAmount)));
        UpdateCosts(portalId, hasPortalDecoration, cost, affordability);
        _cost.TaughtAs(hasPortalDecoration ? TutorialType.SummonMultipleConfirmButton : TutorialType.SummonSingleConfirmButton);
        _booster.Show(PlayerBoostHelper.GetBannerBoostData(Menus.Player.NewPlayerBoostProgression), Menus.Player.TimeSource);
        _openFrom = Clock.RealNow + LockedSeconds;
        AnimateShow();
    }

    public void UpdateCosts(string portalId, bool hasDecoration, List<ResourceAmount> costs, SummoningPortalAffordability affordability)
    {
        _description.Say(_descriptionKey ?? KalnLocalization.Ui.SummoningPortalTerm(portalId, hasDecoration, "description"));
        _cost.Words.Say(KalnLocalization.Ui.SummoningPortalPurchaseButtonTerm(portalId, hasDecoration));
        _cost.Show([.. costs.Select(it => Cost.Of(it, Menus.Player.resourceProgression))]);
        _cost.Look(affordability == SummoningPortalAffordability.FallbackCostNotUnlockedYet ? "button.off" : "button.primary");
    }

    public void HandleOnConfirmTapped()
    {
        if (Clock.RealNow >= _openFrom) _onConfirm?.Invoke(true);
    }

    protected override void Build()
    {
        _title = Text("", "title.center", Body);
        var place = Row(Body);
        place.ChildAlignment = Align.MiddleCenter;
        _blocks = Thing("block", "epic", place, Align.MiddleCenter, 0, 0, 340).Flow();
        Light("violet/60", _blocks, Align.MiddleCenter, 0, 0, 760, 620).Transform.SiblingIndex = 0;
        _description = Text("", "body.center", Body).In("muted+30");
        _booster = SummoningPortalBoostBanner.Create(Body);
        var tokens = Row(Body, 16, "line");
        tokens.ChildAlignment = Align.MiddleLeft;
        Sign("cube", "violet+45", tokens, 56);
        _tokens = Text("", "body", tokens).Grow().Explain(Menus.Player, () => Reward.ForResource(Menus.Player.productsProgression.GetSummonTokenType(_portalId), 1));
        Act("UI/Portal_GetTokens", "button.info", tokens, () => _onGetTokens?.Invoke());
        _cost = CostButton.Create("", "button.primary", Body, HandleOnConfirmTapped);
        _cost.SceneObject.Name = ConfirmButton;
        _cost.Breathe(0.012f);
        At(Act("", "button.icon", Body, () => _onInfo?.Invoke(_title.SceneObject), "info"), Align.UpperLeft, 14, -14, 88, 88);
    }
}
