/*
 * Builds three guild boss popups: the prize for a fallen boss, the prize at season end, and the
 * list of member damage. In each, Build creates the widgets once and Show fills them from data, so
 * Show relies on the fields Build has set. The two prize popups hand a claim callback to Open in
 * their shared base, which runs it when hiding starts. The contribution popup instead opens in a
 * loading state through ShowLoading, which returns a request number; the caller checks it with
 * IsWaitingFor before passing the answer to Show.
 */
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Created on first access and kept in the backing field, so later reads return the same menu.
    /// </summary>
    public IMenu<GuildBossRewardPopup> guildBossReward => field ??= Create<GuildBossRewardPopup>();
    public IMenu<GuildBossSeasonEndRewardPopup> guildBossSeasonEnd => field ??= Create<GuildBossSeasonEndRewardPopup>();
    public IMenu<GuildBossContributionPopup> guildBossContributions => field ??= Create<GuildBossContributionPopup>();
}

/// <summary>The guild has something to celebrate, and a chest for each member: it is claimed as the popup goes.</summary>
public abstract class AGuildPrizePopup : ARankingPrizePopup
{
    private Action? _onClaim;

    /// <summary>
    /// Stores the callback before opening, so it is already in place however soon the popup starts
    /// to hide.
    /// </summary>
    protected void Open(Action onClaim)
    {
        _onClaim = onClaim;
        Open();
    }

    /// <summary>
    /// The enum needs its namespace here because inside this class the bare name means the method
    /// itself.
    /// </summary>
    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.No;
    /// <summary>
    /// Only starts the hide. The claim itself happens in OnStartedHiding, so closing by another
    /// route that reaches that hook claims as well.
    /// </summary>
    public void HandleOnClaimButtonTapped() => AnimateHide();

    protected override void OnStartedHiding()
    {
        base.OnStartedHiding();
        // The field is cleared before the call, so a second hide finds null and claims nothing. It
        // also lets the callback open this popup again with a new callback, which clearing
        // afterwards would wipe out.
        var onClaim = _onClaim;
        _onClaim = null;
        onClaim?.Invoke();
    }

    protected void BuildClaim() => BuildTake(HandleOnClaimButtonTapped);
}

/// <summary>A boss has fallen.</summary>
public sealed class GuildBossRewardPopup : AGuildPrizePopup
{
    private const float Portrait = 420, AvatarSize = 92, Faint = 0.5f;

    private Image _boss = null!, _light = null!, _crown = null!;
    private TextLabel _name = null!, _title = null!, _message = null!, _damage = null!, _xpName = null!, _xp = null!;
    private WidgetList<PlayerAvatarWidget> _avatar = null!;
    private WidgetList<GuildEmblemWidget> _emblem = null!;
    private CanvasGroup _xpGroup = null!;

    /// <param name="onClaim">Called once.</param>
    public void Show(GuildBossRewardPlayerStateDto reward, Action onClaim)
    {
        // Must come before the Add calls below; otherwise a second Show would put another avatar
        // and emblem beside the earlier ones.
        ReturnAllTrackedInstancesToPool();
        // The level is stripped from the unit id because the progression, portrait and name
        // lookups below work on the boss as such.
        var (player, boss, rarity) = (Menus.Player, UnitNamingConventions.GetUnitIdWithoutLevel(reward.unitBossId), (Rarity)reward.tierIndex.GetIntValue());
        var isParagoth = player.guildBossProgression.IsParagoth(boss);
        _light.Color = Theme.Color($"{GuildBossLook.TierOf(reward.tierIndex)}/60");
        _boss.Sprite = PortraitArt.Get(UnitArt.Look(boss) with { IsBoss = true }, 512, clear: true);
        GuildBossLook.SayName(_name, boss, rarity, player.guildBossProgression, isShort: true);
        _crown.SceneObject.SetActive(isParagoth);
        _title.Say(isParagoth ? "UI/GuildBossRewardPopup_Title_Paragoth" : "UI/GuildBossRewardPopup_Title");
        // The set index counts from zero, so index 0 is announced as set 1. The message goes
        // through the Localize component that Build adds to this label; without it null would be
        // passed.
        KalnLocalization.Ui.GuildBossRewardPopup_SuccessMessage(_message.Get<Localize>()!, reward.setIndex.GetIntValue() + 1, reward.setCount, rarity, isParagoth);
        _damage.Count(0, reward.damageDealt, 0.5f);
        _avatar.Add().Show(player.playerProgression.GetSelectedAvatar());
        _emblem.Add().Show(reward.bannerId);
        // Until the guild level feature is unlocked the amount is forced to 0, whatever the reward
        // holds. The row then stays visible but is drawn at half opacity, as it is for a real
        // reward of 0.
        var xp = player.FeatureUnlocker.HasUnlockedGuildLevelXpCreditsAndShop() ? reward.guildXp : 0;
        _xpGroup.Alpha = xp > 0 ? 1 : Faint;
        _xpName.Say(KalnLocalization.Resources.ResourceNameTerm(ResourceType.guildXp, xp));
        _xp.Say(text => KalnLocalization.Ui.RewardAmount(text, RewardType.Resource, xp));
        ShowChest(player.productsProgression.GetChestType(reward.guildBossRewardId), player.productsProgression.GetChestNameLocalizationTerm(reward.guildBossRewardId));
        Open(onClaim);
        _boss.Pop(0.1f, 1.4f);
    }

    protected override void Build()
    {
        _title = Text("", "body.center", Body).In("gold");
        var top = Shape.New<RectTransform>("Boss", "", Body).Size(0, Portrait);
        // This colour is only a start value: Show replaces it with the colour of the reward's
        // tier.
        _light = Light("epic/60", top, Align.MiddleCenter, 0, 0, Portrait * 2, Portrait * 2, "rays").Spin();
        _boss = Picture(null, top, Align.MiddleCenter, 0, 0, Portrait, Portrait);
        // The tint is set once here. Show swaps only the sprite, so it carries over to the next
        // boss.
        _boss.Color = new(0.62f, 0.64f, 0.74f);
        _crown = Sign("crown", "gold", top, Align.UpperRight, -180, -12, 92);
        _name = Text("", "display", Body).Rim(5);
        (_name.MinSize, _name.MaxSize) = (50, 110);
        _message = Text("", "body.center", Body);
        _message.SceneObject.Add<Localize>();
        var own = Row(Body, 18, "line.own");
        _avatar = new(this, Shape.New<RectTransform>("Avatar", "", own).Size(AvatarSize, AvatarSize), AvatarSize, AvatarSize);
        Text("UI/GuildBoss_YourDamage", "body", own).Grow();
        _damage = Text("", "title", own).In("enemy+35");
        // The whole row is the tap target, and the tooltip is anchored to it rather than to the
        // number.
        own.Tell(() => TooltipManager?.ShowTitleDescription(own.SceneObject, ArrowPosition.Down, (title, text) =>
        {
            KalnLocalization.Tooltips.GuildBoss_Tooltip_DamageDealt_Title(title);
            text.Show("UI/GuildBoss_Tooltip_DamageDealt_All");
        }));
        var guild = Row(Body, 18, "line");
        // Sits on the row, so one alpha value fades the emblem, name, sign and amount together.
        _xpGroup = guild.SceneObject.Add<CanvasGroup>();
        _emblem = new(this, Shape.New<RectTransform>("Emblem", "", guild).Size(AvatarSize, AvatarSize), AvatarSize, AvatarSize);
        _xpName = Text("", "body", guild).Grow();
        Sign(RewardWidget.SignOf(ResourceType.guildXp), guild, 56);
        _xp = Text("", "heading", guild).In("green+15");
        BuildChest(Body);
        BuildClaim();
    }
}

/// <summary>How far the guild has come in a season, and which place that was.</summary>
public sealed class GuildBossSeasonEndRewardPopup : AGuildPrizePopup
{
    private const float Emblem = 210, SideEmblem = 120;
    /// <summary>
    /// Zero-based and inclusive: position 3, written as 4, still gets the top layout, while
    /// position 4 does not.
    /// </summary>
    private const int LastTopPosition = 3;

    private TextLabel _tier = null!, _subtitle = null!, _place = null!, _topPlace = null!;
    private WidgetList<GuildEmblemWidget> _left = null!, _centre = null!, _right = null!;
    private SceneObject _laurel = null!;
    private Image _light = null!;

    protected override string Title => "UI/PvP_EndOfSeasonPopup_Title";

    /// <inheritdoc cref="GuildBossRewardPopup.Show"/>
    public void Show(GuildSeasonRewardPlayerStateDto reward, Action onClaim)
    {
        ReturnAllTrackedInstancesToPool();
        var (products, rarity) = (Menus.Player.productsProgression, (Rarity)reward.finalTierIndex.GetIntValue());
        // Paired with OnExitContext in OnFinishedHiding, so the season end sound context lasts
        // until the popup is fully gone.
        SoundPlayer.Instance?.OnEnterContext(SoundContext.SeasonEnd);
        _light.Color = Theme.Color($"{GuildBossLook.TierOf(reward.finalTierIndex)}/60");
        _tier.Say(KalnLocalization.Ui.ColouredRarityNameTerm(rarity));
        _subtitle.Say("UI/GuildBossSeasonEndRewardPopup_SuccessMessage", ("tier_rarity", KalnLocalization.Ui.ColouredRarityNameTerm(rarity)), ("set_number", reward.finalSetIndex.GetIntValue() + 1));
        // A negative position means there is no place to show: it is not top, and both place
        // labels stay hidden below.
        var isTop = reward.finalPosition is >= 0 and <= LastTopPosition;
        _left.Add().Show(reward.bannerId);
        _right.Add().Show(reward.bannerId);
        // The centre emblem is added only for a top place. Otherwise the list stays empty after
        // the return to the pool above.
        if (isTop) _centre.Add().Show(reward.bannerId);
        _laurel.SetActive(isTop);
        foreach (var place in (TextLabel[])[_place, _topPlace])
        {
            // At most one of the two labels is active. Position 0 shows _topPlace with 1, position
            // 5 shows _place with 6, and -1 shows neither.
            place.SceneObject.SetActive(reward.finalPosition >= 0 && isTop == (place == _topPlace));
            place.Say("UI/Home_Place", ("PLACE", reward.finalPosition + 1));
        }
        ShowChest(products.GetChestType(reward.guildBossRewardId), products.GetChestNameLocalizationTerm(reward.guildBossRewardId), products.GetChestTier(reward.guildBossRewardId));
        SoundPlayer.Instance?.OnSeasonEnd();
        Open(onClaim);
    }

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        SoundPlayer.Instance?.OnExitContext(SoundContext.SeasonEnd);
    }

    protected override void Build()
    {
        _tier = Text("", "display", Body).Rim(4);
        (_tier.MinSize, _tier.MaxSize) = (44, 92);
        var place = Shape.New<RectTransform>("Place", "", Body).Size(0, Emblem + 20);
        _light = Light("gold/45", place, Align.MiddleCenter, 0, 0, Emblem * 2.4f, Emblem * 2.4f);
        _laurel = Thing("trophy", "gold", place, Align.UpperCenter, 0, 0, Emblem).SceneObject;
        _left = Emblems(Align.MiddleLeft, 60, SideEmblem);
        _right = Emblems(Align.MiddleRight, -60, SideEmblem);
        _centre = Emblems(Align.LowerCenter, 0, SideEmblem);
        // The first ones have their cup there.
        _place = Text("", "title.center", place, Align.MiddleCenter, 0, 0, 420, 90, Align.MiddleCenter);
        _topPlace = Text("", "title.center", Body).In("gold");
        _subtitle = Text("", "body.center", Body);
        BuildChest(Body);
        BuildClaim();

        // Captures the place container, so it can be called only after that has been created. The
        // three lists differ in corner and horizontal offset; the vertical offset is 0.
        WidgetList<GuildEmblemWidget> Emblems(Align corner, float x, float size) => new(this, Slot("Emblem", place, corner, x, 0, size, size), size, size);
    }
}

/// <summary>What each member has done to a boss of the season.</summary>
public sealed class GuildBossContributionPopup : PanelPopup
{
    private const float Portrait = 250, Highest = 1000, LoadingSize = 420;

    private Image _boss = null!;
    private TextLabel _name = null!, _damage = null!;
    private SceneObject _content = null!;
    private LoadingViewManager _loading = null!;
    private ScrollRect _scroll = null!;
    private GuildBossEncounterDamageLeaderboard _leaderboard = null!;
    /// <summary>
    /// Number of the latest request. It rises on each ShowLoading and again when the popup has
    /// hidden, so an answer to an older request no longer matches.
    /// </summary>
    private int _request;

    protected override float Width => 1032;

    /// <returns>Names the question, <see cref="IsWaitingFor"/>.</returns>
    public int ShowLoading()
    {
        _content.SetActive(false);
        _loading.SetLoadingState(true, immediately: true);
        AnimateShow();
        // Incremented before it is returned, so the first request is 1. If that popup is closed
        // the number becomes 2, and reopening returns 3; a late answer to request 1 is then
        // refused by IsWaitingFor.
        return ++_request;
    }

    /// <summary>The player has neither closed it nor asked for something else.</summary>
    public bool IsWaitingFor(int request) => request == _request && !IsHidden();

    /// <summary>
    /// Neither opens the popup nor checks the request number. ShowLoading must have opened it, and
    /// the caller must have asked IsWaitingFor first, or old data could replace newer.
    /// </summary>
    public void Show(List<GuildBossPlayerContributionSummary> contributions, string bossUnitId)
    {
        ReturnAllTrackedInstancesToPool();
        _loading.SetLoadingState(false);
        _content.SetActive(true);
        _boss.Sprite = PortraitArt.Get(UnitArt.Look(bossUnitId) with { IsBoss = true }, 512, clear: true);
        _name.Say(KalnLocalization.Units.UnitNameTerm(bossUnitId));
        // The cast comes before the addition, so each pair is added as 64-bit even if both values
        // are int: 2,000,000,000 + 1,000,000,000 would not fit in an int. An empty list gives 0.
        _damage.Text = Numbers.Write(contributions.Sum(it => (long)it.BossDamage + it.CrystalDamage));
        _leaderboard.Show(contributions);
        // Runs after the leaderboard is filled, so that the height is fitted to the new rows and
        // not to the previous ones.
        _scroll.FitHeight(Highest);
    }

    /// <summary>
    /// The close handler is passed to the message popup as its callback, so the loading view is
    /// left by closing this popup, not by switching to the content.
    /// </summary>
    public void ShowLoadingError() => ViewCommandExecutor.ShowSimpleMessagePopup("UI/AscendItem_Connection_Message_Server_Error", HandleOnCloseTapped);

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        // Makes a request still under way stale, even if the popup is opened again before its
        // answer arrives.
        _request++;
        ReturnAllTrackedInstancesToPool();
    }

    protected override void Build()
    {
        _loading = LoadingViewManager.Create(Body, LoadingSize);
        _loading.Init(GuiId, WidgetPool, null);
        // The content has a container of its own beside the loading view, so ShowLoading and Show
        // can switch the header and list with one SetActive call.
        var content = Stack(Body, 20);
        _content = content.SceneObject;
        var head = Row(content, 24);
        var place = Shape.New<RectTransform>("Boss", "", head).Size(Portrait, Portrait);
        Light("epic/60", place, Align.MiddleCenter, 0, 0, Portrait * 2, Portrait * 2);
        _boss = Picture(null, place, Align.MiddleCenter, 0, 0, Portrait, Portrait);
        var words = Stack(head, 6).Grow();
        _name = Text("", "title", words);
        Text("UI/GuildBoss_DamageOfAll", "caption", words);
        _damage = Text("", "display", words).In("enemy+35");
        (_damage.MinSize, _damage.MaxSize, _damage.Alignment) = (44, 80, Align.MiddleLeft);
        var list = Scroll(content, 860, 8);
        // Scroll returns the inner list, and the ScrollRect is looked up on its direct parent. If
        // that nesting changes, the lookup can yield null, which surfaces only when Show calls
        // FitHeight.
        _scroll = list.Transform.Parent!.SceneObject.Get<ScrollRect>()!;
        _leaderboard = new(this, list);
    }
}
