/*
 * Shows what a summon gave, tile by tile, and lets the player go on or summon again. Show stores
 * the callbacks, fills the buttons and the token count, and starts Reveal, which sets up the tiles
 * unseen, pops them up in turn and then turns over heroes that were replaced. The handlers for
 * closing and summoning again do nothing until Reveal has come to its end and set IsInteractable;
 * hiding the popup stops Reveal and sets it as well. Tiles come from a pool, so Setup has to clear
 * what an earlier reward left before AnimateShow and AnimateShowConvertedHeroIfNecessary run, in
 * that order.
 */
using System.Collections;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Made at the first call and kept, so the popup's fields can carry over from one summon to the
    /// next; Show sets them anew.
    /// </summary>
    public IMenu<SummoningPortalSummaryRewardPopup> summoningSummary => field ??= Create<SummoningPortalSummaryRewardPopup>();
}

/// <summary>Lists all rewards of a summon and offers the next one. Heroes that the player already had turn into the rewards that replace them.</summary>
public sealed class SummoningPortalSummaryRewardPopup : PanelPopup
{
    /// <summary>
    /// In seconds. Ten rewards of which two turn keep the buttons waiting for 0.15 + 10 × 0.1 + 0.5
    /// + 2 × 0.25 = 2.15 seconds.
    /// </summary>
    private const float DelayBeforeShowingRewards = 0.15f, DelayBetweenShowingRewards = 0.1f, DelayAfterShowingAllRewards = 0.5f, DelayBetweenShowingNewOrConversion = 0.25f;
    private const float TileWidth = 152, TileHeight = 166, LargeWidth = 300, LargeHeight = 320;

    private TextLabel _title = null!, _name = null!, _tokens = null!;
    private ColumnLayout _grid = null!;
    private Image _token = null!;
    private HorizontalLayout _single = null!;
    private CostButton _again = null!;
    private OnlineOfflineButton _start = null!;
    /// <summary>
    /// Replaced by each Show. The one for closing is used up by the first close, the one for
    /// summoning again stays, as that can be tapped repeatedly.
    /// </summary>
    private Action? _onSummonAgain, _onCloseTapped;
    /// <summary>
    /// Held so that hiding the popup can stop a reveal that is still under way.
    /// </summary>
    private AutomaticallyResumingCoroutine? _reveal;
    /// <summary>
    /// True while the callback for another summon runs, which blocks both a second summon and
    /// closing.
    /// </summary>
    private bool _isSummoningAgain;
    /// <summary>
    /// Build hands out lambdas that read this field when they run, so they follow the portal of the
    /// latest Show.
    /// </summary>
    private string _portalId = "";

    /// <summary>Whether all rewards have been shown, so that the buttons work.</summary>
    public bool IsInteractable { get; private set; } = true;

    /// <param name="titleKey">The term for the title; null for the usual one.</param>
    /// <param name="featuredUnits">The heroes that are more frequent during the event.</param>
    public void Show(
        DetailedRewardResult rewards, List<ResourceAmount> costs, SummoningPortalAffordability affordability, int summoningTokenAmount, Action onSummonAgain, Action onCloseTapped,
        bool hideSummonAgainButton, string portalId, bool isSummon10, string? titleKey = null, ICollection<string>? featuredUnits = null)
    {
        (_portalId, _isSummoningAgain, _onSummonAgain, _onCloseTapped, IsInteractable) = (portalId, false, onSummonAgain, onCloseTapped, false);
        SoundPlayer.Instance?.OnSummonEndScreen();
        _title.Say(titleKey ?? "UI/RewardSummaryPopup_Title");
        _again.SceneObject.SetActive(!hideSummonAgainButton);
        _start.Show(Menus.Player.OnlineFeatureDecider.IsSummoningPortalOnlineOnly());
        // The parent is the row that holds both the sign and the count, so the two vanish together
        // with the button they explain.
        _token.Transform.Parent!.SceneObject.SetActive(!hideSummonAgainButton);
        (_token.Sprite, _token.Color) = RewardWidget.SignOf(Menus.Player.productsProgression.GetSummonTokenType(portalId));
        _again.Words.Say(KalnLocalization.Ui.ShopScreen_SummoningPortal_PurchaseButton, portalId, isSummon10);
        _again.Show([.. costs.Select(it => Cost.Of(it, Menus.Player.resourceProgression))]);
        // Only a fallback cost that is not unlocked yet dims the button; with any other
        // affordability it keeps its usual look.
        _again.Look(affordability == SummoningPortalAffordability.FallbackCostNotUnlockedYet ? "button.off" : "button.turquoise");
        _tokens.Say(KalnLocalization.Ui.SummoningPortalConfirmationPopup_Token_Amount, summoningTokenAmount);
        // Has to come before Reveal, which makes a new widget list each time and holds no
        // reference to the tiles of the summon before.
        ReturnAllTrackedInstancesToPool();
        AnimateShow();
        this.StartCoroutine(Reveal(rewards, featuredUnits), ref _reveal);
    }

    /// <summary>Shows the resource bar without the buttons for more, for players who pay with something other than tokens.</summary>
    internal void ShowWhatIsLeft()
    {
        // The bar is shown first, then placed over this popup. OnStartedHiding takes it off again.
        ViewCommandExecutor.ShowResourceBar(hidePlusIcons: true);
        Menus.resourcesBar.Get()!.StandOver(this);
    }

    /// <summary>The popup can only be closed after all rewards have been shown.</summary>
    public override void HandleOnCloseTapped()
    {
        if (!IsInteractable || _isSummoningAgain) return;
        base.HandleOnCloseTapped();
        // The field is emptied before the call, so the callback runs once at most. Emptying it
        // afterwards would also wipe a new callback if this one led to another Show.
        var onClose = _onCloseTapped;
        _onCloseTapped = null;
        onClose?.Invoke();
    }

    public void HandleOnSummonAgain()
    {
        if (!IsInteractable || _isSummoningAgain) return;
        // Set before the call, since the callback may open this popup again at once; Show then
        // sets it back to false.
        _isSummoningAgain = true;
        _onSummonAgain?.Invoke();
        // If the popup is still open the player had too few tokens, and can tap again.
        if (!IsHidden()) _isSummoningAgain = false;
    }

    protected override void Build()
    {
        Light("violet/45", Body, Align.MiddleCenter, 0, 60, 980, 620);
        _title = Text("", "title.center", Body);
        _single = Row(Body);
        _single.ChildAlignment = Align.MiddleCenter;
        _name = Text("", "heading.center", Body);
        _grid = Grid(Body, TileWidth);
        _grid.ChildAlignment = Align.UpperCenter;
        var tokens = Row(Body, 10);
        tokens.ChildAlignment = Align.MiddleCenter;
        _token = Sign(RewardWidget.SignOf(ResourceType.summoningToken), tokens, 48);
        _tokens = Text("", "body", tokens).In("muted+30").Explain(Menus.Player, () => Reward.ForResource(Menus.Player.productsProgression.GetSummonTokenType(_portalId), 1));
        var buttons = Row(Body, 20);
        buttons.ExpandWidth = buttons.ExpandHeight = true;
        // The button's own action is empty because taps are handled by the OnlineOfflineButton
        // laid on it below, which summons only when its check reports true.
        _again = CostButton.Create("", "button.turquoise", buttons, () => { }).TellWhyNot(() => BuySummoningPortalCommand.WhyNot(Menus.Player.productsProgression, _portalId));
        _start = OnlineOfflineButton.On(_again.Get<Button>()!);
        _start.Init(isThere =>
        {
            if (isThere) HandleOnSummonAgain();
        }, FlyoutManager);
        Act("UI/RewardPopup_Continue", "button.primary", buttons, HandleOnCloseTapped).Main().Breathe().TaughtAs(TutorialType.SummonCloseSummaryButton);
    }

    protected override void OnStartedHiding()
    {
        base.OnStartedHiding();
        // A stopped Reveal never reaches its last line, so IsInteractable is set here in its
        // stead.
        if (_reveal != null) _reveal.StopWrappedCoroutine();
        IsInteractable = true;
        _start.Hide();
        Menus.resourcesBar.Try(static bar => bar.StandOver(null));
    }

    /// <summary>
    /// Expects both lists in the same order: the reward at one index turns into the one at the same
    /// index. Zip ends with the shorter list, so a reward without a partner gets no tile.
    /// </summary>
    private IEnumerator Reveal(DetailedRewardResult rewards, ICollection<string>? featuredUnits)
    {
        var (before, after) = (rewards.ResultBeforeHeroUnlockConversion, rewards.ResultAfterHeroUnlockConversion);
        // A lone reward gets a large tile with its name above the empty grid; otherwise the grid
        // is used and the name is hidden.
        var isSingle = before.Count == 1 && after.Count == 1;
        _single.SceneObject.SetActive(isSingle);
        _name.SceneObject.SetActive(isSingle);
        if (isSingle) ShowName(before[0]);
        _grid.SceneObject.SetActive(!isSingle);
        WidgetList<SummoningPortalSummaryRewardWidget> widgets = isSingle ? new(this, _single, LargeWidth, LargeHeight) : new(this, _grid, TileWidth, TileHeight);
        List<SummoningPortalSummaryRewardWidget> shown = [];
        // All tiles are added before the first wait, so the layout is complete and none of them
        // shifts while the others appear.
        foreach (var (first, last) in before.Zip(after))
        {
            var widget = widgets.Add();
            // The replacement is passed only if it really differs, as null is what tells the tile
            // not to turn. Whether it is featured depends on the id after conversion; without a
            // list of featured heroes nothing is.
            widget.Setup(first, first.IsSameOrEquivalentTo(last) ? null : last, featuredUnits?.Contains(last.Id!) == true);
            shown.Add(widget);
        }
        yield return new WaitSeconds(DelayBeforeShowingRewards);
        foreach (var widget in shown)
        {
            widget.AnimateShow();
            SoundPlayer.Instance?.OnSummonEndScreenItem();
            yield return new WaitSeconds(DelayBetweenShowingRewards);
        }
        yield return new WaitSeconds(DelayAfterShowingAllRewards);
        foreach (var widget in shown)
        {
            // Tiles that don't turn are passed over without sound or wait, so a summon without
            // known heroes costs no extra time here.
            if (!widget.AnimateShowConvertedHeroIfNecessary()) continue;
            // The name changes as the turn begins, to match the replacement that the tile is about
            // to show.
            if (isSingle) ShowName(after[0]);
            SoundPlayer.Instance?.OnSummonEndScreenLaurelFlip();
            yield return new WaitSeconds(DelayBetweenShowingNewOrConversion);
        }
        IsInteractable = true;

        void ShowName(Reward reward) => RewardKinds.Of(reward).Title(reward, Menus.Player).On(_name);
    }
}

/// <summary>A reward of the summon. For a hero that the player already had it turns into the replacement.</summary>
public sealed class SummoningPortalSummaryRewardWidget : PoolableWidget
{
    /// <summary>
    /// For half a turn. The whole takes 0.32 seconds, longer than the 0.25 between two tiles, so
    /// neighbouring turns overlap a little.
    /// </summary>
    private const float TurnSeconds = 0.16f;

    private RectTransform _place = null!;
    private Image _featuredHero = null!, _featuredShards = null!, _featured = null!, _new = null!, _known = null!;
    private Reward _rewardBeforeHeroConversion = null!;
    private Reward? _rewardAfterHeroConversion;
    private bool _isFeaturedCharacter;

    /// <param name="rewardAfterHeroConversion">The replacement; null when the reward stays as it is.</param>
    public void Setup(Reward rewardBeforeHeroConversion, Reward? rewardAfterHeroConversion, bool isFeaturedCharacter)
    {
        (_rewardBeforeHeroConversion, _rewardAfterHeroConversion, _isFeaturedCharacter) = (rewardBeforeHeroConversion, rewardAfterHeroConversion, isFeaturedCharacter);
        // Scaled to nothing rather than switched off. Only the inner place shrinks, so the tile
        // keeps its room in the layout.
        _place.LocalScale = default;
        // The place has no light before the reward appears, as that would tell which one comes.
        ShowFeatured(null);
        _new.SceneObject.SetActive(false);
        _known.SceneObject.SetActive(false);
        Fill(rewardBeforeHeroConversion);
    }

    public void AnimateShow()
    {
        // The light goes by what the player ends up with: a known hero that becomes shards is lit
        // as shards from the start.
        if (_isFeaturedCharacter) ShowFeatured(_rewardAfterHeroConversion ?? _rewardBeforeHeroConversion);
        // Jumps from nothing to one and a half times the size and settles at full size.
        Tween.To(_place, () => 1.5f, it => _place.LocalScale = new(it, it, 1), 1f, Motion.Slow, Ease.BackOut);
        if (_rewardBeforeHeroConversion.Type != RewardType.Hero) return;
        // A label tells that the hero is known already: otherwise the hero would seem to vanish when the tile turns.
        var label = _rewardAfterHeroConversion == null ? _new : _known;
        label.SceneObject.SetActive(true);
        label.Pop(0.2f);
    }

    /// <returns>Whether the tile turns.</returns>
    public bool AnimateShowConvertedHeroIfNecessary()
    {
        // Only heroes turn. For anything else the tile keeps showing the first reward, even if a
        // different one was passed as replacement.
        if (_rewardBeforeHeroConversion.Type != RewardType.Hero || _rewardAfterHeroConversion is not { } after) return false;
        // Narrows the tile to zero width, swaps the content while nothing can be seen, and widens
        // it again.
        Tween.To(_place, () => 1f, it => _place.LocalScale = new(it, 1, 1), 0f, TurnSeconds, Ease.CubicIn).OnDone(() =>
        {
            // The tile may have gone back to the pool and been set up for another reward during
            // the first half; the old content must not overwrite that.
            if (_rewardAfterHeroConversion != after) return;
            Fill(after);
            Tween.To(_place, () => 0f, it => _place.LocalScale = new(it, 1, 1), 1f, TurnSeconds, Ease.CubicOut);
        });
        return true;
    }

    protected override void Build()
    {
        // Lights and labels are measured from the tile, so one Build serves both sizes. At 152
        // wide the rays span 304, at 300 wide they span 600.
        var size = RectTransform.SizeDelta;
        _featured = Light("legendary/60", this, Align.MiddleCenter, 0, 0, size.X * 1.4f, size.Y * 1.4f);
        _featuredHero = Light("legendary/85", this, Align.MiddleCenter, 0, 0, size.X * 2, size.Y * 2, "rays").Spin(6);
        _featuredShards = Light("legendary/85", this, Align.LowerCenter, 0, -size.Y * 0.3f, size.X * 1.6f, size.Y * 0.9f);
        _place = At(Shape.New<RectTransform>("Reward", "", this), Align.MiddleCenter, 0, 0, RectTransform.SizeDelta.X, RectTransform.SizeDelta.Y);
        _new = Ribbon("UI/Portal_New", "enemy", this, Align.UpperCenter, 0, 16, RectTransform.SizeDelta.X * 0.8f, 50);
        _known = Panel("pill", this, Align.UpperCenter, 0, 16, RectTransform.SizeDelta.X, 44);
        var known = Text("UI/Portal_Known", "body.center", _known, Align.MiddleCenter, 0, 0, RectTransform.SizeDelta.X - 16, 40, Align.MiddleCenter).In("gold+30");
        (known.MinSize, known.MaxSize) = (18, known.FontSize);
    }

    /// <summary>Adds a light to rewards of heroes that the event features. It is brightest for a hero, and for shards that complete one.</summary>
    private void ShowFeatured(Reward? reward)
    {
        var isHero = reward?.Type == RewardType.Hero;
        // What counts is that the hero is still locked; the number of shards plays no part.
        var isMissing = reward?.ResourceCategory == ResourceCategory.Shards && Player.UnitProgression.GetUnit(reward.Id!).IsLocked();
        _featuredHero.SceneObject.SetActive(isHero);
        _featuredShards.SceneObject.SetActive(isMissing);
        // The plain light is for the remaining featured rewards, such as shards of a hero already
        // unlocked. At most one of the three lights is on, and null turns them all off.
        _featured.SceneObject.SetActive(reward != null && !isHero && !isMissing);
    }

    private void Fill(Reward reward)
    {
        // Runs a second time when the tile turns; without this the replacement would be laid over
        // the hero.
        WidgetPool.ReturnAllTrackedInstances(this);
        var size = RectTransform.SizeDelta;
        WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<RewardWidget>(size.X, size.Y), _place).Size(size.X, size.Y).Show(
            new LootReward { Reward = reward }, new() { ShowLockedUnitShardsProgressBar = true });
    }
}
