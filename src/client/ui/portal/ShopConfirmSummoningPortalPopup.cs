/*
 * Asks the player to confirm a summon at the portal and reports the answer through a callback; the
 * purchase itself is left to the caller. Show stores the callbacks and fills the widgets that
 * Build has made, and UpdateCosts can then refresh the price while the popup stays open. A tap on
 * the price goes through the online check of _start to HandleOnConfirmTapped and on to _onConfirm.
 * The humming begins once the popup has finished showing and ends as soon as it starts to hide,
 * with SummonDrone dealing with a sound that loads late.
 */
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Created at the first read and kept in the backing field, so that later reads get the same
    /// menu.
    /// </summary>
    public IMenu<ShopConfirmSummoningPortalPopup> confirmSummoningPortal => field ??= Create<ShopConfirmSummoningPortalPopup>();
}

/// <summary>The parts of a popup that a purchase at the portal updates.</summary>
public interface IShopConfirmSummoningPortalPopup
{
    void UpdateCosts(string portalId, bool hasDecoration, List<ResourceAmount> costs, SummoningPortalAffordability affordability);
    void Hide();
    void AnimateHide();
}

/// <summary>Plays the portal's humming while a popup asks whether to summon.</summary>
internal sealed class SummonDrone
{
    private const int FadeMs = 600;

    /// <summary>
    /// Handed to PlaySfx and walked through by End. That it is empty is also what allows Begin to
    /// start a loop.
    /// </summary>
    private readonly List<WwiseSoundManager.PlayingEvent> _playing = [];
    /// <summary>
    /// Set by Begin and cleared by End. The callback of the load may run after End, and this is how
    /// it learns that the sound is no longer wanted.
    /// </summary>
    private bool _isWanted;

    public void Begin()
    {
        if (SoundPlayer.Instance is not { } sounds) return;
        _isWanted = true;
        sounds.OnEnterContext(SoundContext.SummonPopup, isThere =>
        {
            // Loading the sound may take a moment, in which the popup can have been closed.
            if (isThere && _isWanted && _playing.Count == 0) sounds.PlaySfx(sounds.soundSetup.summonPopupDroneLoop, null, _playing);
        });
    }

    /// <summary>
    /// Also works when Begin has never run, as when the popup is hidden during its opening
    /// animation: the list is then empty and only the sound context is left.
    /// </summary>
    public void End()
    {
        // Cleared before anything else, so that a load that completes from here on starts no new
        // loop.
        _isWanted = false;
        foreach (var it in _playing) SoundPlayer.Instance?.StopSound(it, FadeMs);
        // Without this the next Begin would find old entries and stay silent.
        _playing.Clear();
        SoundPlayer.Instance?.OnExitContext(SoundContext.SummonPopup);
    }
}

/// <summary>Asks for confirmation before tokens or gems are spent on a summon.</summary>
public sealed class ShopConfirmSummoningPortalPopup : PanelPopup, IShopConfirmSummoningPortalPopup
{
    /// <summary>
    /// ConfirmButton becomes the name of the price button's scene object in Build, and OverTerm is
    /// the message shown when the event ends.
    /// </summary>
    internal const string ConfirmButton = "Confirm summon", OverTerm = "UI/Portal_Over";

    private const float EventHeight = 250;

    private TextLabel _title = null!, _description = null!, _tokens = null!;
    private TextLabel _eventName = null!, _banner = null!, _mercy = null!;
    private Image _token = null!;
    private TurningThings _blocks = null!;
    private SummoningPortalBoostBanner _booster = null!;
    private CostButton _cost = null!;
    private OnlineOfflineButton _start = null!;
    private Action<bool>? _onConfirm;
    /// <summary>
    /// Both are called with the scene object of the title, not with that of the tapped button, so
    /// what they show is anchored at the title.
    /// </summary>
    private Action<SceneObject>? _onInfo, _onChances;
    private SceneObject _chances = null!, _eventPlace = null!;
    private SummoningPortalEventWidget _event = null!;
    private Button _without3d = null!, _info = null!;
    private Action? _onGetTokens;
    /// <summary>
    /// Kept because UpdateCosts writes the description again at each price change. Null stands for
    /// the portal's own term.
    /// </summary>
    private string? _descriptionKey;
    /// <summary>
    /// Read at the moment of use by the token explanation, the reason on the price button and the
    /// text about the next certain hero, so that these follow the portal shown last.
    /// </summary>
    private string _portalId = "";
    private bool _isOfMany;
    private readonly SummonDrone _drone = new();

    /// <param name="hasPortalDecoration">Whether it is a summon of several rewards.</param>
    /// <param name="titleKey">The term for the title; null for that of the portal. The same holds for the description.</param>
    /// <param name="portalEvent">The portal's event, at whose end the popup closes; null for the permanent portal.</param>
    /// <param name="onChancesTapped">Shows the chances, when the info button shows something else; null otherwise.</param>
    /// <param name="onConfirmCallback">Called with whether the summon is shown on the stage, or only its list.</param>
    public void Show(
        string portalId, bool hasPortalDecoration, List<ResourceAmount> cost, SummoningPortalAffordability affordability, int summoningTokenAmount, Action<bool> onConfirmCallback,
        Action<SceneObject> onInfoTapped, Action onGetTokensClicked, string? titleKey = null, string? descriptionKey = null, string? bannerKey = null,
        SummoningPortalEventConfigModel? portalEvent = null, Action<SceneObject>? onChancesTapped = null)
    {
        var costs = Describe(cost);
        if (portalEvent == null) AddBreadcrumb("[ConfirmShopSummoningPortalPopup] Showing for {0}", costs);
        else AddBreadcrumb("[ShopConfirmSummoningPortalEventPopup] Showing for {0}", costs);
        _isOfMany = hasPortalDecoration;
        (_portalId, _onConfirm, _onInfo, _onChances, _onGetTokens) = (portalId, onConfirmCallback, onInfoTapped, onChancesTapped, onGetTokensClicked);
        _eventPlace.SetActive(portalEvent != null);
        // Called with null as well, so that the widget also learns when the popup is used for the
        // permanent portal after one of an event.
        _event.Show(portalEvent, Close);
        // Hidden in two cases: there is no event, or the event has no name. Both give null here.
        _eventName.SceneObject.SetActive(portalEvent?.nameKey != null);
        _eventName.Say(portalEvent?.nameKey ?? "");
        _chances.SetActive(onChancesTapped != null);
        // With a separate button for the chances, the info button only tells how near the next certain hero is.
        if (onChancesTapped != null) _info.TellAtRest(() => onInfoTapped(_title.SceneObject));
        else _info.NameAtRest(KalnLocalization.Loot.DropTablePopup.DroptableRewardPopup_TrackLabel_DropChances);
        CheatContainer.Show(_without3d.SceneObject, Menus.Settings);
        // Inactive objects are searched too, so that the lookup does not depend on whether the
        // button is visible.
        _without3d.GetInChildren<TextLabel>(inactive: true)[0].Text = hasPortalDecoration ? "Summon 10\nwithout 3D" : "Summon 1\nwithout 3D";
        // Portals of events have texts of their own, or none.
        _title.Say(titleKey ?? (portalEvent == null ? KalnLocalization.Ui.SummoningPortalTerm(portalId, hasPortalDecoration, "confirmationDecoration") : "UI/ShopScreen_Categories_Title_SummoningPortal"));
        // Has to be set before UpdateCosts is called below, which reads it. Otherwise the
        // description of the previous portal would be written.
        _descriptionKey = descriptionKey;
        // An event without a description key hides the label, although UpdateCosts still writes a
        // text into it.
        _description.SceneObject.SetActive(portalEvent == null || descriptionKey != null);
        _blocks.Show("block", hasPortalDecoration ? "legendary" : "epic");
        (_token.Sprite, _token.Color) = RewardWidget.SignOf(Menus.Player.productsProgression.GetSummonTokenType(portalId));
        _tokens.Say(KalnLocalization.Ui.SummoningPortalConfirmationPopup_Token_Amount, summoningTokenAmount);
        // The first price takes the same path as later changes, so that both look alike.
        UpdateCosts(portalId, hasPortalDecoration, cost, affordability);
        _cost.TaughtAs(hasPortalDecoration ? TutorialType.SummonMultipleConfirmButton : TutorialType.SummonSingleConfirmButton);
        _booster.Show(PlayerBoostHelper.GetBannerBoostData(Menus.Player.NewPlayerBoostProgression), Menus.Player.TimeSource);
        _banner.SceneObject.SetActive(bannerKey != null);
        _banner.Say(bannerKey ?? "");
        ShowMercy();
        _start.Show(Menus.Player.OnlineFeatureDecider.IsSummoningPortalOnlineOnly());
        AnimateShow();
    }

    /// <summary>Closes the popup because its event has ended.</summary>
    private void Close()
    {
        // Runs when the event widget reports the end, not after a tap, so _onConfirm is not called
        // with either value.
        AnimateHide();
        Menus.viewCommandExecutor.ShowSimpleMessagePopup(OverTerm);
        Menus.Refresh();
    }

    /// <summary>
    /// The call does two things: it writes the text into the label and returns whether there was
    /// something to say. The label is hidden when it returns false.
    /// </summary>
    private void ShowMercy() => _mercy.SceneObject.SetActive(new ShowDropChancesPopupCommand(Menus).SayWhenAHeroIsCertain(_mercy, _portalId));

    protected override void OnFinishedShowing()
    {
        base.OnFinishedShowing();
        _drone.Begin();
    }

    protected override void OnStartedHiding()
    {
        base.OnStartedHiding();
        _start.Hide();
        _drone.End();
    }

    /// <summary>
    /// Called by Show and, through the interface, while the popup is open. It uses its own
    /// arguments and leaves _portalId alone, so callers have to pass the portal that is being
    /// shown, or the price and the token explanation would speak of different portals.
    /// </summary>
    public void UpdateCosts(string portalId, bool hasDecoration, List<ResourceAmount> costs, SummoningPortalAffordability affordability)
    {
        AddBreadcrumb("[ConfirmShopSummoningPortalPopup] Updating cost {0}", Describe(costs));
        _description.Say(_descriptionKey ?? KalnLocalization.Ui.SummoningPortalTerm(portalId, hasDecoration, "description"));
        _cost.Words.Say(KalnLocalization.Ui.ShopScreen_SummoningPortal_PurchaseButton, portalId, hasDecoration);
        _cost.Show([.. costs.Select(it => Cost.Of(it, Menus.Player.resourceProgression))]);
        // Only a fallback cost that is not unlocked yet greys the button. For other values of the
        // affordability it keeps its primary look, and the look alone does not block the tap.
        _cost.Look(affordability == SummoningPortalAffordability.FallbackCostNotUnlockedYet ? "button.off" : "button.primary");
    }

    public void HandleOnConfirmTapped()
    {
        // The second of two quick taps is ignored, as the player has not read the price yet.
        if (!HasJustOpened) _onConfirm?.Invoke(true);
    }

    /// <summary>Summons without the stage, for developers.</summary>
    public void HandleOnConfirmWithout3DTapped()
    {
        AddBreadcrumb("[ConfirmShopSummoningPortalPopup] Confirm without 3d tapped");
        _onConfirm?.Invoke(false);
    }

    /// <summary>
    /// Shared by the info and the chances button. The name only goes into the breadcrumb, and a
    /// null callback makes the tap do nothing.
    /// </summary>
    private void HandleOnInfoTapped(string button, Action<SceneObject>? onTapped)
    {
        AddBreadcrumb("[ConfirmShopChestPurchasePopup] {0} tapped", button);
        onTapped?.Invoke(_title.SceneObject);
    }

    /// <summary>
    /// Amounts 5 and 20 with the ids a and b give "5 a, 20 b". An empty list gives an empty text.
    /// </summary>
    private static string Describe(List<ResourceAmount> costs) => string.Join(", ", costs.Select(it => $"{it.Amount} {it.Id}"));
    private static void AddBreadcrumb(string format, params object?[] values) => KalnViewLogger.AddBreadcrumb(LogTopic.Store, format, values);

    protected override void Build()
    {
        _title = Text("", "title.center", Body);
        _eventName = Text("", "heading.center", Body);
        _eventPlace = Shape.New<RectTransform>("EventPlace", "", Body).Size(Width - 80, EventHeight).SceneObject;
        _event = SummoningPortalEventWidget.Create(_eventPlace, Menus, _ => { });
        _event.RectTransform.SizeDelta = new(Width - 80, EventHeight);
        var place = Row(Body);
        place.ChildAlignment = Align.MiddleCenter;
        _blocks = TurningThings.Create(place, 340);
        // Created after the blocks but moved to the first place among its siblings, so that it is
        // drawn behind them.
        Light("violet/60", place, Align.MiddleCenter, 0, 0, 760, 620).Transform.SiblingIndex = 0;
        _banner = Text("", "heading.center", Body).In("gold");
        _description = Text("", "body.center", Body).In("muted+30");
        _mercy = Text("", "body.center", Body).In("gold+30");
        _booster = SummoningPortalBoostBanner.Create(Body);
        var tokens = Row(Body, 16, "line");
        tokens.ChildAlignment = Align.MiddleLeft;
        _token = Sign(RewardWidget.SignOf(ResourceType.summoningToken), tokens, 56);
        // The portal is looked up when the explanation is asked for, because Build runs before
        // Show has set it.
        _tokens = Text("", "body", tokens).Grow().Explain(Menus.Player, () => Reward.ForResource(Menus.Player.productsProgression.GetSummonTokenType(_portalId), 1));
        // The lambda reads the field at each tap. Passing the field's value here would fix it at
        // null, as Show assigns it later.
        Act("UI/Portal_GetTokens", "button.info", tokens, () => _onGetTokens?.Invoke());
        // The action is empty because the tap is handled by _start, which is attached to this same
        // button below.
        _cost = CostButton.Create("", "button.primary", Body, () => { }).TellWhyNot(() => BuySummoningPortalCommand.WhyNot(Menus.Player.productsProgression, _portalId));
        _start = OnlineOfflineButton.On(_cost.Get<Button>()!);
        // The breadcrumb is written for each reported tap, but only one with isThere set goes on
        // to the confirmation.
        _start.Init(isThere =>
        {
            AddBreadcrumb("[ConfirmShopSummoningPortalPopup] Confirm {0} tapped", _isOfMany ? 10 : 1);
            if (isThere) HandleOnConfirmTapped();
        }, FlyoutManager);
        _cost.SceneObject.Name = ConfirmButton;
        // The click plays the rare spark while the press keeps the general button sound. Without a
        // sound player both are null.
        var sounds = KalnClickablePreset.On(_cost, ButtonSoundType.Custom);
        (sounds.CustomOnClickSoundEvent, sounds.CustomOnDownSoundEvent) = (SoundPlayer.Instance?.soundSetup.summonSparkRare, SoundPlayer.Instance?.GetButtonSounds(ButtonSoundGlobalConfigType.General)?.DownSoundEvent);
        _cost.Breathe(0.012f);
        _without3d = Act("Without 3D", "button", Body, HandleOnConfirmWithout3DTapped);
        _info = At(Act("", "button.icon", Body, () => HandleOnInfoTapped("Info", _onInfo), "info"), Align.UpperLeft, 14, -14, 88, 88);
        // The info button ends at 14 + 88 = 102, so a start at 114 leaves a gap of 12. Only the
        // scene object is kept, as Show merely switches its visibility.
        _chances = At(Act("", "button.icon", Body, () => HandleOnInfoTapped("Chances", _onChances), "search"), Align.UpperLeft, 114, -14, 88, 88).NameAtRest(KalnLocalization.Loot.DropTablePopup.DroptableRewardPopup_TrackLabel_DropChances).SceneObject;
    }
}
