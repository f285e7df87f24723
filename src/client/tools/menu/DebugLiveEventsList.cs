using System.Globalization;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Tells which live events the player has, and begins and ends them, whatever the calendar says. Those of a server can only be looked at.</summary>
public sealed class DebugLiveEventsList : DebugPanel
{
    public override string Name => "Live events";
    public override int Order => 15;
    public override bool IsThere => !IsInBattle;

    public override IEnumerable<DebugElement> Elements
    {
        get
        {
            DebugText there = new(() => Local.Data.liveEvents.liveEvents is { Count: > 0 } events ? string.Join("\n", events.Select(Describe)) : "None");
            if (Local.Services.localBackend == null) return [there];
            var all = Local.Services.localBackend.LiveEvents.ToList();
            return
            [
                there,
                .. Local.Data.liveEvents.liveEvents.Count > 0 ? [new DebugHeading("End"), .. Local.Data.liveEvents.liveEvents.Select(it => new DebugButton($"End {NameOf(it)}", () => End(it)))] : Array.Empty<DebugElement>(),
                new DebugHeading("Begin now"), .. all.Select(it => new DebugButton($"Begin {it.Name}", () => Do(() => MadeUpPlayer.AskForLiveEvent(Local, it.Name, daysAgo: 0)))),
                new DebugHeading("Go to the day on which the calendar has it next"),
                .. Next,
            ];
        }
    }

    /// <summary>The soonest first.</summary>
    internal IEnumerable<DebugElement> Next => (Local.Services.localBackend?.LiveEvents ?? []).Where(it => it.NextStart != null).OrderBy(it => it.NextStart)
        .Select(it => new DebugButton($"{it.Name} in {(it.NextStart!.Value - TimeManager.ServerTimeUtc()).TotalDays:0} days", () => Do(() => Local.TravelTo(it.NextStart!.Value.AddMinutes(1)))));

    private static string NameOf(LiveEventProgressionData it) => it.liveEventId.GetStringValue()!;
    private string Describe(LiveEventProgressionData it) => $"{NameOf(it)}{HeroOf(it)}: {Write(it.activeTimeSlot.start)} to {Write(it.GetEndTime())}{(it.GetComponent<QuestsEventModuleData>()?.GetRawDataForDebug() is { quests: { } quests } ? $", {quests.Count} quests" : "")}";

    /// <summary>Several events of one kind differ by whom they are about.</summary>
    private string HeroOf(LiveEventProgressionData it)
    {
        Menus.Player.LiveEventsProgression.TryGetLiveEventConfig<LiveEventConfigDataDto>(it.liveEventConfigId, out var config);
        var hero = config switch
        {
            LinearHeroEventConfigDataDto road => road.unitId, HeroReleaseEventConfigDataDto release => release.unlockableHero.heroId,
            LegendaryHeroEventConfigDataDto legendary => legendary.unlockableHero.heroId, _ => null,
        };
        return hero == null ? "" : $" ({hero})";
    }

    private static string Write(DateTime? time) => time?.ToString("d MMM HH:mm", CultureInfo.InvariantCulture) ?? "...";

    private void End(LiveEventProgressionData it) => Do(() =>
    {
        Local.Services.localBackend!.EndLiveEvent(it.liveEventId);
        Menus.Player.LiveEventsProgression.RemoveLiveEvent(it);
    });

    private void Do(Action change)
    {
        change();
        Local.Notice();
        Menus.Refresh();
    }
}
