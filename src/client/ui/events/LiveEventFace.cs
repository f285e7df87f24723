using Art;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.KalnGameModes;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>How a kind of live event that has its own page is shown on posters and on the battle tab.</summary>
/// <param name="Title">The title in the player's language.</param>
/// <param name="Hero">The hero whom the event is about; null for none.</param>
/// <param name="HasPoster">Whether the event also has a poster on the home screen.</param>
/// <param name="IsSeenAfterwards">Whether the event is still shown when it is over, as there may be rewards to collect.</param>
public sealed record LiveEventFace(
    LiveEventModuleType Module, ScreenType Screen, string Rarity, Func<UserProgression, LiveEventProgressionData, string> Title, Func<UserProgression, LiveEventProgressionData, string?> Hero,
    Func<IFeatureUnlocker, bool> IsUnlocked, Func<IFeatureUnlocker, Level> PowerLevel, Func<IImprovementCalculator, ImprovementState> News, Action<IViewCommandExecutor> Open,
    bool HasPoster = true, bool IsSeenAfterwards = true)
{
    public static readonly LiveEventFace HeroRelease = new(
        LiveEventModuleType.HeroReleaseEvent, ScreenType.HeroReleaseEvent, "epic",
        (player, liveEvent) => player.HeroReleaseEventProgression.GetFactionId(liveEvent) is { Length: > 0 } faction
            ? HudTexts.Get(KalnLocalization.HeroReleaseScreenLoca.Name, faction) : HudTexts.Get(KalnLocalization.HeroReleaseScreenLoca.LockedGameModeButtonName),
        (_, liveEvent) => liveEvent.GetComponent<HeroReleaseEventModuleData>()?.unlockableHero.heroId, it => it.HasUnlockedHeroReleaseEvent(), it => it.PowerLevelNeededToUnlockHeroReleaseEvent,
        it => it.GetForHeroReleaseEventGameModeButton(), it => it.ToHeroReleaseEvent(true));

    public static readonly LiveEventFace LinearHero = new(
        LiveEventModuleType.LinearHeroEvent, ScreenType.LinearHeroEvent, "rare",
        (player, _) => HudTexts.Get(KalnLocalization.LinearHeroEvent.GameModeButtonName, player.LinearHeroEventProgression.GetHeroId() ?? ""),
        (player, _) => player.LinearHeroEventProgression.GetHeroId(), it => it.HasUnlockedLinearHeroEvent(), it => it.PowerLevelNeededToUnlockLinearHeroEvent,
        it => it.GetForLinearHeroEventGameModeButton(), it => it.GoToLinearHeroEvent(true));

    public static readonly LiveEventFace Legendary = new(
        LiveEventModuleType.LegendaryHeroEvent, ScreenType.LegendaryEvent, "legendary",
        (player, _) => HudTexts.Get(player.LegendaryEventProgression.GetFactionId() is { Length: > 0 } faction ? $"HRE/name_LEG_{faction}" : "UI/GameMode_Name_LegendaryEvent"),
        (_, liveEvent) => liveEvent.GetComponent<LegendaryHeroEventDataModule>()?.unlockableHero.heroId, it => it.HasUnlockedLegendaryEvent(), it => it.PowerLevelNeededToUnlockLegendaryEvent,
        it => it.GetForLegendaryEventGameModeButton(), it => it.ToLegendaryEvent(true));

    public static readonly LiveEventFace Season = new(
        LiveEventModuleType.SeasonalEvent, ScreenType.SeasonalEvent, "uncommon", (player, _) => HudTexts.Get($"SeasonalEvents/name_{player.SeasonalEventProgression.GetEventTheme()}"),
        (_, liveEvent) => liveEvent.GetComponent<SeasonalEventModuleData>()?.promotedUnitId, it => it.HasUnlockedSeasonalEvent(), it => it.PowerLevelNeededToUnlockSeasonalEvent,
        it => it.GetForSeasonalEventGameModeButton(), it => it.ToSeasonalEvent(true), HasPoster: false);

    public static readonly LiveEventFace LiveMatches = new(
        LiveEventModuleType.SyncPvpEvent, ScreenType.SyncPvpEvent, "epic", (_, _) => HudTexts.Get("UI/SyncPvp_GameModeButton_Title"),
        (_, liveEvent) => liveEvent.GetComponent<SyncPvpEventModuleData>()?.featuredHeroId, it => it.HasUnlockedSyncPvp(), it => it.PowerLevelNeededToUnlockSyncPvp,
        it => it.GetForSyncPvpEventGameModeButton(), it => it.ToSyncPvpEvent(true));

    public static readonly LiveEventFace Campaign = new(
        LiveEventModuleType.CampaignEvent, ScreenType.CampaignEvent, "rare", (_, _) => HudTexts.Get("CampaignEvents/Ce_GameModeButton_Title_Generic"),
        (player, _) => CampaignEventCampaignSelectionView.GetBoss(player.CampaignEventProgression),
        it => it.HasUnlockedCampaignEvent(), it => it.PowerLevelNeededToUnlockCampaignEvent, it => it.GetForCampaignEventGameModeButton(), it => it.ToCampaignEvent(true),
        HasPoster: false, IsSeenAfterwards: false);

    public static readonly LiveEventFace MachinesOfWar = new(
        LiveEventModuleType.MowEvent, ScreenType.MachinesOfWarEvent, "legendary", (_, _) => HudTexts.Get("UI/MoWEvent_GameModeButton_Title"),
        (player, _) => player.MachinesOfWarEventProgression.GetChosenUnit() ?? player.MachinesOfWarEventProgression.GetSelectableUnits().FirstOrDefault()?.unitId,
        it => it.HasUnlockedMachinesOfWar(), it => it.PowerLevelNeededToUnlockMachinesOfWar, it => it.GetForMachinesOfWarEventGameModeButton(), it => it.ToMachinesOfWarEvent(true),
        HasPoster: false, IsSeenAfterwards: false);

    internal static readonly LiveEventFace[] All = [HeroRelease, LinearHero, Legendary, Season, LiveMatches, Campaign, MachinesOfWar];

    /// <returns>Null for events without a page of their own.</returns>
    public static LiveEventFace? Of(LiveEventProgressionData liveEvent) => All.FirstOrDefault(it => it.IsIn(liveEvent));

    public bool IsIn(LiveEventProgressionData liveEvent) => liveEvent.components?.Exists(module => module.type == Module) == true;

    /// <summary>Null while no event of this kind is announced.</summary>
    public LiveEventProgressionData? GetLiveEvent(UserProgression player) =>
        player.LiveEventsProgression.GetAllCurrentlyVisibleLiveEventsWithModuleOfType<LiveEventProgressionDataModule>().Find(IsIn);

    /// <summary>Whether developers can enter without the necessary power level.</summary>
    private bool OpensForCheats => Module is LiveEventModuleType.MowEvent or LiveEventModuleType.CampaignEvent;

    /// <summary>Whether the player can enter the event's page. An event that is only announced can't be entered yet.</summary>
    public bool CanEnter(UserProgression player) => (IsUnlocked(player.FeatureUnlocker) || OpensForCheats && player.FeatureUnlocker.IsCheatModeEnabled()) && GetLiveEvent(player)?.GetState(player.TimeSource) is LiveEventState.Active or LiveEventState.Grace;

    /// <summary>Whether a page can be opened. Pages that belong to no event always can.</summary>
    public static bool IsOpen(ScreenType screen, UserProgression player) => All.FirstOrDefault(it => it.Screen == screen) is not { } face || face.CanEnter(player);

    public static string NameOf(string? unitId) => unitId is { Length: > 0 } ? HudTexts.Get(KalnLocalization.Units.UnitShortNameTerm(unitId)) : "";
}

public static class LiveEventTime
{
    /// <summary>Shows how long an event still runs, and after that how long its rewards can be collected. The icon changes as well.</summary>
    public static void Show(this Countdown it, LiveEventProgressionData liveEvent, ITimeSource time, Action onOver, bool hasRewards = true)
    {
        var phase = liveEvent.GetState(time);
        var isActive = phase == LiveEventState.Active;
        DateTime? until = isActive ? liveEvent.GetEndTime() : phase == LiveEventState.Grace ? liveEvent.visibleUntil : null;
        it.Transform.Parent!.SceneObject.SetActive(until != null);
        it.Show(until, time, (label, first, second) =>
        {
            if (isActive) KalnLocalization.HomeScreenEvents.Time(label, false, first, second);
            else label.Show(hasRewards ? "UI/LiveEvent_TimeToCollect" : "UI/LiveEvent_TimeToClose", ("TIME", TimeStringUtil.OneLineFormat(first, second)));
        }, onOver);
    }
}

/// <summary>The card of a live event on the battle tab. It announces the event, leads to it while it runs, and for a while afterwards to the rewards.</summary>
public abstract class ALiveEventGameModeButton(LiveEventFace face) : APowerLevelGameModeButton
{
    protected LiveEventProgressionData? LiveEvent => face.GetLiveEvent(Player);

    protected sealed override GameModeGuiElementId GuiElementId => face.Module switch
    {
        LiveEventModuleType.LinearHeroEvent => GameModeGuiElementId.LHE, LiveEventModuleType.SyncPvpEvent => GameModeGuiElementId.SyncPvp, LiveEventModuleType.CampaignEvent => GameModeGuiElementId.CampaignEvent,
        LiveEventModuleType.MowEvent => GameModeGuiElementId.MachinesOfWar, _ => GameModeGuiElementId.HRE,
    };

    /// <summary>During a tutorial the events are hidden.</summary>
    protected internal override bool IsThere => !Menus.TutorialStarter.IsAnyTutorialActive() && FeatureUnlocker.CanDownloadDLC() && Menus.navigation.Has(face.Screen)
        && LiveEvent is { } liveEvent && (face.IsSeenAfterwards || liveEvent.GetState(Player.TimeSource) != LiveEventState.Grace);

    protected internal override TimeSpan? TimeLeft => LiveEvent is not { } liveEvent || !liveEvent.HasEndTime() ? null : liveEvent.GetState(Player.TimeSource) switch
    {
        LiveEventState.Teaser => liveEvent.GetTeaserTimeLeft(Player.TimeSource),
        LiveEventState.Grace => liveEvent.GetVisibleTimeLeft(Player.TimeSource),
        _ => liveEvent.GetTimeLeft(Player.TimeSource),
    };

    protected override bool TellsTimeWhileLocked => true;
    protected sealed override bool IsAnnounced => LiveEvent?.GetState(Player.TimeSource) == LiveEventState.Teaser;
    protected override string Title => face.Title(Player!, LiveEvent!);

    protected override string Below => LiveEvent!.GetState(Player.TimeSource) switch
    {
        LiveEventState.Teaser => Announcement, LiveEventState.Grace => AfterEnd, _ => HasReward || Prize != null ? "UI/GuildWars_GameModeButton_Reward" : NextStep,
    };

    /// <summary>The text while the event is announced.</summary>
    protected virtual string Announcement => LiveEventFace.NameOf(Unit);

    /// <summary>The text that names the announced hero, as two such events may be announced at once.</summary>
    protected string HeroOnTheWay => HudTexts.Get(label => KalnLocalization.HeroReleaseScreenLoca.TeaserGameModeButtonName(label.SetParameter("G_HRE_HERO_NAME", LiveEventFace.NameOf(Unit))));

    /// <summary>The full name of the event's hero.</summary>
    protected string HeroInFull => HudTexts.Get(KalnLocalization.Units.UnitLongName, Unit ?? "");

    /// <summary>The message for a tap before the event begins.</summary>
    protected virtual Action<Localize> NotYet => KalnLocalization.HeroReleaseScreenLoca.TeaserGameModeButtonFlyout;

    /// <summary>A chest that the player can get now, for a place in the ranking or for the event's currency.</summary>
    protected virtual ChestId? Prize => null;

    protected sealed override ChestId? WaitingChest => Prize;

    /// <returns>Null when no place has brought a chest.</returns>
    protected static ChestId? FindPrize(List<LeaderboardRewardScheduleData> owed)
    {
        var chest = owed.Find(it => !string.IsNullOrEmpty(it.claimableReward))?.claimableReward;
        owed.ReturnToPool();
        return chest == null ? null : new ChestId(chest);
    }

    /// <returns>Null when the player can't afford the chest yet.</returns>
    protected ChestId? FindAffordable(ChestShopProduct? chest) =>
        chest != null && Player.productsProgression.CanPurchaseProduct(chest.productId) ? Player.productsProgression.GetChestIdForProduct(chest.productId) : null;

    /// <summary>Whether a reward can be collected on the event's page.</summary>
    protected virtual bool HasReward => LiveEvent!.GetComponent<TieredProgressRewardsEventModuleData>() is { } track && Player.TieredProgressRewardsProgression.GetProgress(track.uuid) is { HasClaimableReward: true };

    internal static bool HasFinished(List<IQuestModel> quests) => quests.Exists(quest => quest.Status() == QuestStatus.FinishedButNotClaimed);

    /// <summary>The text after the event: there may be rewards to collect.</summary>
    protected virtual string AfterEnd => HasReward || Prize != null ? "UI/LiveEvent_IsOver" : "UI/SyncPvp_GameModeButton_Over";

    /// <summary>The text while the event runs.</summary>
    protected virtual string NextStep => LiveEventFace.NameOf(Unit);

    protected bool IsActive => LiveEvent?.GetState(Player.TimeSource) == LiveEventState.Active;
    protected sealed override IAbstractStaminaProgression? Tokens => IsActive || TellsTokensAfterwards && LiveEvent?.GetState(Player.TimeSource) == LiveEventState.Grace ? EventTokens : null;
    protected virtual bool TellsTokensAfterwards => false;
    protected virtual IAbstractStaminaProgression? EventTokens => Player.LiveEventsStaminaProgression.GetStaminaOnEntering(LiveEvent!.liveEventId);
    protected internal sealed override Road? Progress => IsActive || TellsProgressAfterwards && LiveEvent?.GetState(Player.TimeSource) == LiveEventState.Grace ? EventProgress : null;

    /// <summary>Whether the card still shows the progress after the event.</summary>
    protected virtual bool TellsProgressAfterwards => false;

    /// <summary>The progress to the next reward.</summary>
    protected virtual Road? EventProgress => LiveEvent!.GetComponent<TieredProgressRewardsEventModuleData>() is { } track && Player.TieredProgressRewardsProgression.GetProgress(track.uuid) is { } progress
        ? On(progress.RatingDeltas, progress.GetShownProgression()) : null;

    /// <summary>The reward for the next step of the event's track, a chest or something else.</summary>
    protected override IPossibleChestOrDroptableReward? NextReward => RewardOfRoad;

    protected PossibleChestReward Known(ChestId chest) => new() { ChestId = chest, ChestType = Player.productsProgression.GetChestType(chest) };

    protected virtual IPossibleChestOrDroptableReward? RewardOfRoad => LiveEvent!.GetComponent<TieredProgressRewardsEventModuleData>() is { } track && Player.TieredProgressRewardsProgression.GetProgress(track.uuid) is { } progress && !progress.HasGivenAll()
        ? Player.TieredProgressRewardsProgression.GetNextRewardToClaim(progress.NextRewardToClaim) : null;

    /// <returns>Null after the last step.</returns>
    protected static Road? On(List<int> steps, CurrentProgression at)
    {
        MultiLevelProgressionModel way = new(steps);
        var lower = way.GetLevelStart(at);
        return way.GetLevelSize(at) is > 0 and var size ? new(way.GetTotalProgress(at), lower, lower + size) : null;
    }

    protected override string? Unit => LiveEvent == null ? null : face.Hero(Player, LiveEvent);
    protected override string Rarity => face.Rarity;
    protected override Level PowerLevel => face.PowerLevel(FeatureUnlocker);
    protected override ImprovementState OnUpdateGreenDot() => face.News(ImprovementCalculator);
    protected internal override bool GameModeIsUnlocked() => face.IsUnlocked(FeatureUnlocker);

    protected override void HandleOnClickedInternal()
    {
        if (LiveEvent?.GetState(Player.TimeSource) == LiveEventState.Teaser) FlyoutManager.ShowGenericMessage(NotYet, SceneObject);
        else face.Open(ViewCommandExecutor);
    }
}

public sealed class HeroReleaseEventGameModeButton() : ALiveEventGameModeButton(LiveEventFace.HeroRelease)
{
    /// <summary>The hero is only named to players who can take part. Others read what kind of event it is.</summary>
    protected override string Title => GameModeIsUnlocked() ? base.Title : TermOf(KalnLocalization.HeroReleaseScreenLoca.LockedGameModeButtonName);
    protected override string Announcement => HeroOnTheWay;
    protected override string NextStep => HeroInFull;

    /// <summary>The text does not mention a waiting reward, as the chest and the dot show it.</summary>
    protected override string Below => IsActive ? NextStep : base.Below;
    protected override ChestId? Prize => FindPrize(Player.HeroReleaseEventProgression.GetUnclaimedRewards()) ?? FindAffordable(Player.productsProgression.GetHeroReleaseEventChestProduct());

    protected override Road? EventProgress => LiveEvent!.GetComponent<HeroReleaseEventModuleData>() is { } module && module.GetNextScorePointMilestoneReward() is { } next
        ? new(Clamp(Math.Min(Player.HeroReleaseEventProgression.GetScorePoints(), next.scorePoints)), Clamp(module.GetPreviousMilestoneScorePointAmount()), Clamp(next.scorePoints)) : null;

    /// <summary>The next reward of the event. Its points are left out, as the progress bar shows them.</summary>
    protected override IPossibleChestOrDroptableReward? RewardOfRoad => LiveEvent!.GetComponent<HeroReleaseEventModuleData>() is { } module
        && Player.HeroReleaseEventProgression.GetMilestoneRewards().ElementAtOrDefault(module.currentScorePointTier) is { Reward: not null } step
            ? new PossibleDropTableReward { PossibleReward = step with { Cost = null } } : null;

    protected override bool HasReward => Player.HeroReleaseEventProgression.CanClaimScorePointReward() || HasFinished(Player.HeroReleaseEventProgression.GetQuests());

    private static int Clamp(long points) => (int)Math.Min(points, int.MaxValue);
}

public sealed class LinearHeroEventGameModeButton() : ALiveEventGameModeButton(LiveEventFace.LinearHero)
{
    /// <summary>The card is hidden while the hero or the faction is unknown.</summary>
    protected internal override bool IsThere => base.IsThere && Player.LinearHeroEventProgression.GetHeroId() is { Length: > 0 } && Player.LinearHeroEventProgression.GetVisualId() is { Length: > 0 };

    protected override void StartIfNecessary() => Player.LinearHeroEventProgression.StartCurrentLiveEventIfNecessary();
    protected override Action<Localize> NotYet => KalnLocalization.LinearHeroEvent.TeaserGameModeButtonFlyout;
    protected override ATokenWidgetVisuals TokenVisuals => new LinearHeroEventTokenWidgetVisuals();
    protected override IAbstractStaminaProgression EventTokens => Player.LinearHeroEventProgression.GetBattleTokenProgression();
    protected override bool TellsTokensAfterwards => true;
    private MilestoneProgress Milestones => Player.LinearHeroEventProgression.GetMilestoneProgress();
    protected override Road? EventProgress => Milestones is var milestones ? On(milestones.RatingDeltas, milestones.GetShownProgression()) : null;
    protected override IPossibleChestOrDroptableReward? RewardOfRoad =>
        Player.LinearHeroEventProgression.GetMilestones().Any(it => !it.IsClaimed()) ? Known(Milestones.NextChestToClaim) : null;
    protected override bool HasReward => Milestones.HasClaimableChest;
}

public sealed class LegendaryEventGameModeButton() : ALiveEventGameModeButton(LiveEventFace.Legendary)
{
    protected override void StartIfNecessary() => Player.LegendaryEventProgression.StartCurrentLiveEventIfNecessary();

    /// <summary>The hero is only named to players who can take part. Others read what kind of event it is.</summary>
    protected override string Title => GameModeIsUnlocked() ? base.Title : "UI/GameMode_Name_LegendaryEvent";
    protected override GameMode? Mode => GameMode.LegendaryEvent;
    protected override string Announcement => HeroOnTheWay;
    protected override string NextStep => HeroInFull;

    /// <summary>The text does not mention a waiting reward, as the chest and the dot show it.</summary>
    protected override string Below => IsActive ? NextStep : base.Below;
    protected override ChestId? Prize => FindAffordable(Player.productsProgression.GetLegendaryEventChestProduct());
    protected override ATokenWidgetVisuals TokenVisuals => new LegendaryEventTokenWidgetVisuals();
    protected override bool HasReward => base.HasReward || Player.LegendaryEventProgression.CanClaimScorePointReward() || HasFinished(Player.LegendaryEventProgression.GetQuests());
}

public sealed class SeasonalEventGameModeButton() : ALiveEventGameModeButton(LiveEventFace.Season)
{
    protected override void StartIfNecessary() => Player.SeasonalEventProgression.StartCurrentLiveEventIfNecessary();
    protected override ATokenWidgetVisuals TokenVisuals => new SeasonalEventTokenWidgetVisuals();
    protected override SeasonLook? Season => SeasonLook.Of(Player.SeasonalEventProgression.GetEventTheme());
    protected override string Announcement => HudTexts.Get(KalnLocalization.SeasonalEventLoca.Teaser_StartsIn);
    protected override Action<Localize> NotYet => KalnLocalization.SeasonalEventLoca.TeaserGameModeButtonFlyout;
    private ChestId? ChestForCoins => FindAffordable(Player.productsProgression.GetSeasonalEventChestProduct());
    protected override ChestId? Prize => FindPrize(Player.SeasonalEventProgression.GetUnclaimedRewards()) ?? ChestForCoins;
    protected override string NextStep => Player.SeasonalEventProgression.HasCompletedAllMilestones() ? "UI/LegendaryEvent_AllRewards" : base.NextStep;
    protected override string AfterEnd => ChestForCoins != null ? TermOf(KalnLocalization.SeasonalEventLoca.GracePeriod_GameModeButton) : base.AfterEnd;
    protected override bool HasReward => base.HasReward || Player.SeasonalEventProgression.GetAmountOfClaimableQuests() > 0;
}

/// <summary>The card of live matches while none are announced. It tells when the next ones come, and to beginners what they need for them.</summary>
public sealed class LiveMatchesToComeButton : APowerLevelGameModeButton
{
    private readonly IntervalScheduler _everyMinute = new(60);
    private LiveEventDates? _next;

    private DateTime Now => Player.TimeSource.GetServerTimeUtcAsDateTime();

    /// <summary>The calendar is searched day by day, so the result is kept for a while.</summary>
    private LiveEventDates? Next => _next != null && !_everyMinute.IsScheduled() ? _next : _next = Globals.Get()?.gameServices?.FindNextLiveEvent(LiveEventModuleType.SyncPvpEvent, Now);

    protected override GameModeGuiElementId GuiElementId => GameModeGuiElementId.SyncPvp;
    protected internal override bool IsThere => !Menus.TutorialStarter.IsAnyTutorialActive() && FeatureUnlocker.CanDownloadDLC() && Menus.navigation.Has(ScreenType.SyncPvpEvent)
        && LiveEventFace.LiveMatches.GetLiveEvent(Player) == null && Next?.Start > Now;
    protected internal override TimeSpan? TimeLeft => Next?.Start - Now;
    protected override bool TellsTimeWhileLocked => true;
    protected override bool IsAnnounced => true;
    protected override string Title => "UI/SyncPvp_GameModeButton_Title";
    protected override string Below => "UI/SyncPvp_GameModeButton_ToCome";
    protected override string? Unit => (string?)Next?.Family.modules.Find(module => module["featuredHeroId"] != null)?["featuredHeroId"];
    protected override string Rarity => "epic";
    protected override Level PowerLevel => FeatureUnlocker.PowerLevelNeededToUnlockSyncPvp;
    protected override ImprovementState OnUpdateGreenDot() => ImprovementState.None;
    protected internal override bool GameModeIsUnlocked() => FeatureUnlocker.HasUnlockedSyncPvp();
    protected override void HandleOnClickedInternal() => FlyoutManager.ShowGenericMessage(KalnLocalization.SyncPvp.TeaserGameModeButtonFlyout, SceneObject);
}

public sealed class GameModeSyncPvpEventSection() : ALiveEventGameModeButton(LiveEventFace.LiveMatches)
{
    private const float SignSize = 36;

    private Image _machines = null!, _factionWar = null!;

    /// <summary>Shows what is special about the matches apart from their rules.</summary>
    protected override void BuildMore()
    {
        _machines = Sign("truck", "cyan", this, Align.LowerLeft, 0, 13, SignSize).NameAtRest("UI/SyncPvp_MachinesOfWarAllowed");
        _factionWar = Sign("flag", "enemy+20", this, Align.LowerLeft, 0, 13, SignSize).NameAtRest("UI/SyncPvp_BPP_RulesetExplanation_Addendum_FactionWar_Title");
    }

    protected override void ShowMore()
    {
        var module = GameModeIsUnlocked() && LiveEvent?.GetState(Player.TimeSource) != LiveEventState.Grace ? LiveEvent?.GetComponent<SyncPvpEventModuleData>() : null;
        var width = 0f;
        foreach (var (sign, isThere) in (ReadOnlySpan<(Image, bool)>)[(_machines, module?.supportsMachinesOfWar == true), (_factionWar, module != null && Player.SyncPvpProgression.IsFactionWar())])
        {
            sign.SceneObject.SetActive(isThere);
            if (!isThere) continue;
            At(sign, Align.LowerLeft, Edge + width, 13, SignSize, SignSize);
            width += SignSize + 8;
        }
        IndentBelow(width);
    }

    protected override void StartIfNecessary()
    {
        if (GameModeIsUnlocked()) Player.SyncPvpProgression.StartCurrentLiveEventIfNecessary();
    }

    protected override ATokenWidgetVisuals TokenVisuals => new SyncPvpTokenWidgetVisuals();
    protected override Action<Localize> NotYet => KalnLocalization.SyncPvp.TeaserGameModeButtonFlyout;

    /// <summary>The reward of the track comes before that of the ranking.</summary>
    protected override ChestId? Prize => HasReward ? Progress == null ? (RewardOfRoad as PossibleChestReward)?.ChestId : null
        : LiveEvent?.GetLeaderboardId() is { } ranking ? FindPrize(Player.leaderboardProgression.GetUnclaimedRewards(ranking)) : null;

    /// <summary>The text tells the rules of the matches. A waiting reward is shown by the chest.</summary>
    protected override string Below => IsActive ? NextStep : base.Below;
    protected override string ProgressWords => "UI/GameModes_Stars";
    protected override bool TellsProgressAfterwards => true;

    /// <summary>When the event is over, the next reward can't be reached any more.</summary>
    protected override IPossibleChestOrDroptableReward? RewardOfRoad => IsActive || HasReward ? base.RewardOfRoad : null;
    protected override IExplicitLeaderboardProgression? Ranking => IsActive ? Player.SyncPvpProgression : null;
    protected override string Announcement => NextStep;
    protected override string NextStep => LiveEvent!.GetComponent<SyncPvpEventModuleData>() is { } module ? $"UI/SyncPvp_GameModeButton_EventName_{module.ruleset}" : "";
}

public sealed class CampaignEventGameModeButton() : ALiveEventGameModeButton(LiveEventFace.Campaign)
{
    protected override GameMode? Mode => GameMode.CampaignEvent;
    protected override void TellWhatOpens(Localize label) => KalnLocalization.CampaignEvent.GameModeButton_Locked(label, PowerLevel.GetValue());
    private string? Campaign => Player.CampaignEventProgression.HasSelectedCampaign() ? Player.CampaignEventProgression.GetEventCampaignId() : null;

    protected override string NextStep => Campaign is { } campaign ? KalnLocalization.CampaignEvent.GetCampaignEventTitleTerm(campaign)
        : Player.CampaignEventProgression.HasNewEventCampaign() ? "CampaignEvents/Ce_GameModeButton_New" : "CampaignEvents/Ce_GameModeButton_CTA_select";
    protected override Road? EventProgress => Campaign == null ? null : base.EventProgress;
    protected override bool IsNew => (GameModeIsUnlocked() ? IsActive && Campaign != null : IsActive || IsAnnounced) && Player.CampaignEventProgression.HasNewEventCampaign();

    protected override string Announcement => Player.CampaignEventProgression.GetNewEventCampaignId() is { } campaign
        ? HudTexts.Get("UI/GameModes_NewThere", ("NAME", HudTexts.Get(KalnLocalization.CampaignEvent.GetCampaignEventTitleTerm(campaign)))) : base.Announcement;

    /// <summary>The announcement already fills the place for the time.</summary>
    protected override bool TellsTimeWhileLocked => false;
}

public sealed class MachinesOfWarEventGameModeButton() : ALiveEventGameModeButton(LiveEventFace.MachinesOfWar)
{
    private bool _isShownAsLocked;

    protected override GameMode? Mode => GameMode.MachinesOfWarEvent;
    protected override void TellWhatOpens(Localize label) => KalnLocalization.MachinesOfWar.GameModeButton_Locked(label, PowerLevel.GetValue());
    protected override bool LooksOpen => !_isShownAsLocked && base.LooksOpen;
    protected override ATokenWidgetVisuals TokenVisuals => new MachinesOfWarEventTokenWidgetVisuals();
    private IMachinesOfWarEventProgression Machines => Player.MachinesOfWarEventProgression;

    /// <summary>Tokens are spent with a machine, so that they are hidden until one is chosen.</summary>
    protected override IAbstractStaminaProgression? EventTokens => Machines.GetChosenUnit() == null ? null : base.EventTokens;
    protected override bool IsNew => GameModeIsUnlocked() ? IsActive && Machines.GetChosenUnit() is { } machine && Machines.GetNewUnits().Contains(machine) : (IsActive || IsAnnounced) && Machines.GetNewUnits().Count > 0;

    /// <summary>Shows the card as locked until it is filled again, for developers.</summary>
    public void CHEAT_ShowAsLocked()
    {
        _isShownAsLocked = true;
        Show();
        _isShownAsLocked = false;
    }

    private string? NewMachine => Machines.GetNewUnits() is [var machine, ..] ? HudTexts.Get("UI/MoW_Event_Interstitial_Popup_Subheadline_NewMoW", ("Hero_Name", LiveEventFace.NameOf(machine))) : null;
    protected override string Announcement => NewMachine ?? base.Announcement;

    protected override string NextStep => Machines.GetChosenUnit() == null ? NewMachine ?? "UI/MoWEvent_GameModeButton_CTA_machine"
        : Machines.GetCurrentTier() is { } tier ? HudTexts.Get(KalnLocalization.MachinesOfWar.TierRarity, tier, Machines.GetTierRarity(tier)) : "UI/MoWEvent_GameModeButton_CTA_tier";

    protected override string ProgressWords => Machines.IsV2() ? "UI/GameModes_Steps" : "UI/GameModes_Battles";
    protected override string ProgressName => "UI/GameModes_Run";

    /// <summary>The chest at the end of the run.</summary>
    protected override IPossibleChestOrDroptableReward? NextReward => Machines.GetCurrentTier() is { } tier
        && (Machines.IsV2() ? Machines.GetFinalBattleChestV2(tier)?.BattleChest : Machines.GetBattleChests(tier).Values.LastOrDefault()) is { Collected: false } chest
            ? new PossibleChestReward { ChestId = chest.ChestId, ChestType = chest.ChestType } : null;

    /// <summary>The progress of the present run.</summary>
    protected override Road? EventProgress
    {
        get
        {
            if (Machines.GetCurrentTier() is not { } tier) return null;
            var (done, steps) = Machines.IsV2()
                ? (Machines.GetAllMapNodes(tier)
                    .Count(node => node.MapNodeType is MapNodeType.incursionBattle or MapNodeType.incursionEnhancement && Machines.GetNodeState(node.NodeIndex) == MachineOfWarMapNodeState.Completed),
                    Machines.GetMaxNodeDepth(tier, true) + 1)
                : (Machines.GetCurrentBattleIndex(tier) ?? MachinesOfWarEventProgression.BATTLES_PER_TIER, MachinesOfWarEventProgression.BATTLES_PER_TIER);
            return done < steps ? new(done, 0, steps) : null;
        }
    }
}
