using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>How a kind of live event that has a page of its own is announced: on posters, and on the battle tab.</summary>
/// <param name="Title">In the player's language.</param>
/// <param name="Hero">Who it is about; none where that is nobody.</param>
/// <param name="HasPoster">At home, too.</param>
/// <param name="IsSeenAfterwards">There is something to collect when it is over.</param>
public sealed record LiveEventFace(
    LiveEventModuleType Module, ScreenType Screen, string Rarity, Func<UserProgression, LiveEventProgressionData, string> Title, Func<UserProgression, LiveEventProgressionData, string?> Hero,
    Func<IFeatureUnlocker, bool> IsUnlocked, Func<IFeatureUnlocker, Level> PowerLevel, Func<IImprovementCalculator, ImprovementState> News, Action<IViewCommandExecutor> Open,
    bool HasPoster = true, bool IsSeenAfterwards = true)
{
    public static readonly LiveEventFace HeroRelease = new(
        LiveEventModuleType.HeroReleaseEvent, ScreenType.HeroReleaseEvent, "epic",
        (player, liveEvent) => player.HeroReleaseEventProgression.GetFactionId(liveEvent) is { Length: > 0 } faction
            ? HudTexts.Get("UI/HeroReleaseEvent_Name", ("FACTION", HudTexts.Get(KalnLocalization.Units.FactionNameTerm(faction)))) : HudTexts.Get("UI/GameMode_Screen_HeroReleaseEvent_Locked_Title"),
        (_, liveEvent) => liveEvent.GetComponent<HeroReleaseEventModuleData>()?.unlockableHero.heroId, it => it.HasUnlockedHeroReleaseEvent(), it => it.PowerLevelNeededToUnlockHeroReleaseEvent,
        it => it.GetForHeroReleaseEventGameModeButton(), it => it.ToHeroReleaseEvent(true));

    public static readonly LiveEventFace LinearHero = new(
        LiveEventModuleType.LinearHeroEvent, ScreenType.LinearHeroEvent, "rare",
        (player, _) => HudTexts.Get("UI/LinearHeroEvent_GameModeButton_Headline", ("EVENT_HERO", NameOf(player.LinearHeroEventProgression.GetHeroId()))),
        (player, _) => player.LinearHeroEventProgression.GetHeroId(), it => it.HasUnlockedLinearHeroEvent(), it => it.PowerLevelNeededToUnlockLinearHeroEvent,
        it => it.GetForLinearHeroEventGameModeButton(), it => it.GoToLinearHeroEvent(true));

    public static readonly LiveEventFace Legendary = new(
        LiveEventModuleType.LegendaryHeroEvent, ScreenType.LegendaryEvent, "legendary", (_, _) => HudTexts.Get("UI/GameMode_Name_LegendaryEvent"),
        (_, liveEvent) => liveEvent.GetComponent<LegendaryHeroEventDataModule>()?.unlockableHero.heroId, it => it.HasUnlockedLegendaryEvent(), it => it.PowerLevelNeededToUnlockLegendaryEvent,
        it => it.GetForLegendaryEventGameModeButton(), it => it.ToLegendaryEvent(true));

    public static readonly LiveEventFace Season = new(
        LiveEventModuleType.SeasonalEvent, ScreenType.SeasonalEvent, "uncommon", (player, _) => HudTexts.Get($"SeasonalEvents/name_{player.SeasonalEventProgression.GetEventTheme()}"),
        (_, liveEvent) => liveEvent.GetComponent<SeasonalEventModuleData>()?.promotedUnitId, it => it.HasUnlockedSeasonalEvent(), it => it.PowerLevelNeededToUnlockSeasonalEvent,
        it => it.GetForSeasonalEventGameModeButton(), it => it.ToSeasonalEvent(true));

    public static readonly LiveEventFace LiveMatches = new(
        LiveEventModuleType.SyncPvpEvent, ScreenType.SyncPvpEvent, "epic", (_, _) => HudTexts.Get("UI/SyncPvp_GameModeButton_Title"),
        (_, liveEvent) => liveEvent.GetComponent<SyncPvpEventModuleData>()?.featuredHeroId, it => it.HasUnlockedSyncPvp(), it => it.PowerLevelNeededToUnlockSyncPvp,
        it => it.GetForSyncPvpEventGameModeButton(), it => it.ToSyncPvpEvent(true));

    public static readonly LiveEventFace Campaign = new(
        LiveEventModuleType.CampaignEvent, ScreenType.CampaignEvent, "rare", (_, _) => HudTexts.Get("CampaignEvents/Ce_GameModeButton_Title_Generic"), (_, _) => null,
        it => it.HasUnlockedCampaignEvent(), it => it.PowerLevelNeededToUnlockCampaignEvent, it => it.GetForCampaignEventGameModeButton(), it => it.ToCampaignEvent(true),
        HasPoster: false, IsSeenAfterwards: false);

    public static readonly LiveEventFace MachinesOfWar = new(
        LiveEventModuleType.MowEvent, ScreenType.MachinesOfWarEvent, "legendary", (_, _) => HudTexts.Get("UI/MoWEvent_GameModeButton_Title"),
        (player, _) => player.MachinesOfWarEventProgression.GetChosenUnit() ?? player.MachinesOfWarEventProgression.GetSelectableUnits().FirstOrDefault()?.unitId,
        it => it.HasUnlockedMachinesOfWar(), it => it.PowerLevelNeededToUnlockMachinesOfWar, it => it.GetForMachinesOfWarEventGameModeButton(), it => it.ToMachinesOfWarEvent(true),
        IsSeenAfterwards: false);

    internal static readonly LiveEventFace[] All = [HeroRelease, LinearHero, Legendary, Season, LiveMatches, Campaign, MachinesOfWar];

    /// <returns>None for events without a page of their own.</returns>
    public static LiveEventFace? Of(LiveEventProgressionData liveEvent) => All.FirstOrDefault(it => it.IsIn(liveEvent));

    public bool IsIn(LiveEventProgressionData liveEvent) => liveEvent.components?.Exists(module => module.type == Module) == true;

    public static string NameOf(string? unitId) => unitId is { Length: > 0 } ? HudTexts.Get(KalnLocalization.Units.UnitShortNameTerm(unitId)) : "";
}

public static class LiveEventTime
{
    /// <summary>How long an event runs, and then how long its rewards wait. The sign beside the words goes with them.</summary>
    public static void Show(this Countdown it, LiveEventProgressionData liveEvent, ITimeSource time, Action onOver)
    {
        var phase = liveEvent.GetState(time);
        var isActive = phase == LiveEventState.Active;
        DateTime? until = isActive ? liveEvent.activeTimeSlot.end : phase == LiveEventState.Grace ? liveEvent.visibleUntil : null;
        it.Transform.Parent!.SceneObject.SetActive(until != null);
        it.Show(until, time, (label, first, second) =>
        {
            if (isActive) KalnLocalization.HomeScreenEvents.Time(label, false, first, second);
            else label.Show("UI/LiveEvent_TimeToCollect", ("TIME", TimeStringUtil.OneLineFormat(first, second)));
        }, onOver);
    }
}

/// <summary>A live event on the battle tab: it is announced there, can be played as long as it runs, and what it has brought can be collected for a while afterwards.</summary>
public abstract class ALiveEventGameModeButton(LiveEventFace face) : APowerLevelGameModeButton
{
    private LiveEventProgressionData? LiveEvent => Player.LiveEventsProgression.GetAllCurrentlyVisibleLiveEventsWithModuleOfType<LiveEventProgressionDataModule>().Find(face.IsIn);

    protected internal override bool IsThere => FeatureUnlocker.CanDownloadDLC() && Menus.navigation.Has(face.Screen)
        && LiveEvent is { } liveEvent && (face.IsSeenAfterwards || liveEvent.GetState(Player.TimeSource) != LiveEventState.Grace);

    protected internal override TimeSpan? TimeLeft => LiveEvent is not { } liveEvent || !liveEvent.HasEndTime() ? null : liveEvent.GetState(Player.TimeSource) switch
    {
        LiveEventState.Teaser => liveEvent.GetTeaserTimeLeft(Player.TimeSource),
        LiveEventState.Grace => liveEvent.GetVisibleTimeLeft(Player.TimeSource),
        _ => liveEvent.GetTimeLeft(Player.TimeSource),
    };

    protected override string Title => face.Title(Player, LiveEvent!);

    protected override string Below => LiveEvent!.GetState(Player.TimeSource) switch
    {
        LiveEventState.Teaser => "UI/LiveEvent_BeginsSoon", LiveEventState.Grace => "UI/LiveEvent_IsOver", _ => LiveEventFace.NameOf(Unit),
    };

    protected override string? Unit => LiveEvent == null ? null : face.Hero(Player, LiveEvent);
    protected override string Rarity => face.Rarity;
    protected override Level PowerLevel => face.PowerLevel(FeatureUnlocker);
    protected override ImprovementState OnUpdateGreenDot() => face.News(ImprovementCalculator);
    protected internal override bool GameModeIsUnlocked() => face.IsUnlocked(FeatureUnlocker);

    protected override void HandleOnClickedInternal()
    {
        if (LiveEvent?.GetState(Player.TimeSource) == LiveEventState.Teaser) FlyoutManager.ShowGenericMessage("UI/HeroReleaseEvent_Teaser_DidntStartYet", SceneObject);
        else face.Open(ViewCommandExecutor);
    }
}

public sealed class HeroReleaseEventGameModeButton() : ALiveEventGameModeButton(LiveEventFace.HeroRelease);
public sealed class LinearHeroEventGameModeButton() : ALiveEventGameModeButton(LiveEventFace.LinearHero);
public sealed class LegendaryEventGameModeButton() : ALiveEventGameModeButton(LiveEventFace.Legendary);
public sealed class SeasonalEventGameModeButton() : ALiveEventGameModeButton(LiveEventFace.Season);
public sealed class GameModeSyncPvpEventSection() : ALiveEventGameModeButton(LiveEventFace.LiveMatches);
public sealed class CampaignEventGameModeButton() : ALiveEventGameModeButton(LiveEventFace.Campaign);
public sealed class MachinesOfWarEventGameModeButton() : ALiveEventGameModeButton(LiveEventFace.MachinesOfWar);
