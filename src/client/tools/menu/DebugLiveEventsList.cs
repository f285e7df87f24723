/*
 * Lists the player's live events in the developers' menu and, where there is a local backend,
 * offers buttons that end them, begin them or move the time to the start of a coming one. Elements
 * builds the sheet from There, the player's events, and from the backend's calendar, both narrowed
 * by the chosen kind. Buttons that change events or the time go through Do, which refreshes the
 * menus last. NextToChoose offers the same jump in time as one choice and one button, with its
 * selection kept in _chosen.
 */
using System.Globalization;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Shows the player's live events, and starts and ends them, whatever the calendar says. Those of a server can't be changed.</summary>
public sealed class DebugLiveEventsList : DebugPanel
{
    /// <summary>
    /// The order matters, as _kind holds the index and IsListed tests it: 0 lists both, 1 leaves
    /// out offers and 2 lists nothing else.
    /// </summary>
    private static readonly string[] _kinds = ["Events and offers", "Only events", "Only offers"];

    private int _chosen, _kind;

    public override string Name => "Live events";
    public override int Order => 15;
    public override bool IsThere => !IsInBattle;

    public override IEnumerable<DebugElement> Elements
    {
        get
        {
            DebugText there = new(() => There is { Count: > 0 } events ? string.Join("\n", events.Select(Describe)) : "None");
            DebugChoice kind = new("What is listed", _kinds, () => _kind, to => _kind = to);
            // Started is tested before starting soon, so 2 is shown if both are set.
            DebugChoice note = new("Note in this device's settings", ["Ended", "Starting soon", "Started"], () => Menus.Settings.LiveEventsStarted ? 2 : Menus.Settings.LiveEventsStartSoon ? 1 : 0, Note)
            {
                Note = "Begins and ends nothing by itself",
            };
            // All further buttons need the local backend, either to begin and end events or to
            // know the calendar, so only the view and the note remain without it.
            if (Local.Services.localBackend == null) return [kind, there, note];
            return
            [
                kind,
                there,
                .. There.Count > 0
                    ? [new DebugHeading("End"), .. There.Select(it => new DebugButton($"End {NameOf(it)}", () => End([it]))), new DebugButton("End all of these", () => End(There)) { NeedsSecondTap = true }]
                    : Array.Empty<DebugElement>(),
                new DebugHeading("Begin now"), .. Local.Services.localBackend.LiveEvents.Where(it => IsListed(it.Name)).Select(it => new DebugButton($"Begin {it.Name.Replace('_', ' ')}{HeroOf(it.ConfigId)}", () => Do(() => MadeUpPlayer.AskForLiveEvent(Local, it.Name, daysAgo: 0)))),
                new DebugHeading("Go to the day on which the calendar has it next"),
                .. Coming.Where(it => IsListed(it.Name)).Select(it => new DebugButton($"{it.Name} in {(it.Start - TimeManager.ServerTimeUtc()).TotalDays:0} days", () => GoTo(it.Start))),
                note,
            ];
        }
    }

    /// <summary>
    /// FindAll makes a new list at each read, so End can walk through it while events are removed
    /// from the player's progression. The button for all reads it at the tap and so ends what is
    /// listed then.
    /// </summary>
    private List<LiveEventProgressionData> There => Local.Data.liveEvents.liveEvents.FindAll(it => IsListed(it.liveEventId.GetStringValue()!));

    /// <summary>
    /// For kind 2 the name must contain "offer", in capitals or not, and for kind 1 it must not.
    /// "Big_Offer" is thus listed under 0 and 2, "Big_Road" under 0 and 1.
    /// </summary>
    private bool IsListed(string name) => _kind == 0 || name.Contains("offer", StringComparison.OrdinalIgnoreCase) == (_kind == 2);

    private void Note(int choice)
    {
        if (choice == 2) Menus.Settings.SetLiveEventsStarted();
        else if (choice == 1) Menus.Settings.SetLiveEventsWillStartSoon();
        else Menus.Settings.SetLiveEventsStopped();
    }

    /// <summary>The coming events, the soonest first.</summary>
    private IEnumerable<(string Name, DateTime Start)> Coming => (Local.Services.localBackend?.LiveEvents ?? []).Where(it => it.NextStart != null).OrderBy(it => it.NextStart)
        .Select(it => ($"{it.Name.Replace('_', ' ')}{HeroOf(it.ConfigId)}", it.NextStart!.Value));

    /// <summary>The coming events as a list of options, for places without room for a button for each.</summary>
    internal IEnumerable<DebugElement> NextToChoose
    {
        get
        {
            if (Local.Services.localBackend == null) return [new DebugText(() => "Failed to list live events!")];
            // Read once, so that the options and the button's index refer to the same list. Unlike
            // in Elements, the chosen kind plays no part here.
            var all = Coming.ToList();
            if (all.Count == 0) return [];
            return
            [
                new DebugChoice("Live event", all.ConvertAll(it => string.Create(CultureInfo.InvariantCulture, $"{it.Start:dd/MM/yyyy} {it.Name}")), () => _chosen, index => _chosen = index),
                new DebugButton("Go to its first day", () =>
                {
                    GoTo(all[_chosen].Start);
                    // After the jump the old index could mean another event, so the choice returns
                    // to the soonest.
                    _chosen = 0;
                }),
            ];
        }
    }

    private static string NameOf(LiveEventProgressionData it) => it.liveEventId.GetStringValue()!.Replace('_', ' ');

    /// <summary>Describes an event. Events that are not running now are shown in a weaker colour.</summary>
    private string Describe(LiveEventProgressionData it)
    {
        // The last two hex digits of the colours in the text, their opacity: full while the active
        // slot contains the server's time, about half otherwise.
        var strength = it.activeTimeSlot.InSlot(TimeManager.ServerTimeUtc()) ? "FF" : "80";
        // The first component with a configuration of its own decides the hero. The event's own
        // configuration counts only if no component has one.
        var hero = HeroOf(it.components?.Find(module => module.liveEventConfigId != null)?.liveEventConfigId ?? it.liveEventConfigId);
        return $"<color=#FFFFFF{strength}>{NameOf(it)}{hero}: {Write(it.activeTimeSlot.start)} to {Write(it.GetEndTime())}{(it.GetComponent<QuestsEventModuleData>()?.GetRawDataForDebug() is { quests: { } quests } ? $", {quests.Count} quests" : "")}</color>";

        // 5 March, 14:30 becomes "5.3 14:30", whatever the device's language, and a missing time
        // becomes "...".
        string Write(DateTime? time) => time is { } at ? string.Create(CultureInfo.InvariantCulture, $"<color=#00EEFF{strength}>{at:d.M}</color> {at:HH:mm}") : "...";
    }

    /// <summary>Returns the hero of an event, as several events of one kind only differ by their hero.</summary>
    private string HeroOf(LiveEventConfigId id)
    {
        Menus.Player.LiveEventsProgression.TryGetLiveEventConfig<LiveEventConfigDataDto>(id, out var config);
        // An unknown configuration, or one of another type, ends in the last case and adds nothing
        // to the name.
        var hero = config switch
        {
            LinearHeroEventConfigDataDto road => road.unitId, HeroReleaseEventConfigDataDto release => release.unlockableHero.heroId,
            LegendaryHeroEventConfigDataDto legendary => legendary.unlockableHero.heroId, _ => null,
        };
        return hero == null ? "" : $" ({hero})";
    }

    private void End(List<LiveEventProgressionData> liveEvents) => Do(() =>
    {
        foreach (var it in liveEvents)
        {
            // The event is ended in the backend and also taken out of the player's progression.
            // The backend can't be null here, as the buttons that lead here are built only if it
            // exists.
            Local.Services.localBackend!.EndLiveEvent(it.liveEventId);
            Menus.Player.LiveEventsProgression.RemoveLiveEvent(it);
        }
    });

    /// <summary>
    /// One minute past the start, so that the event's time has begun: a start at 10:00 leads to
    /// 10:01.
    /// </summary>
    private void GoTo(DateTime start) => Do(() => Local.TravelTo(start.AddMinutes(1)));

    private void Do(Action change)
    {
        // The change must come first, as the refresh is meant to show its result. If it throws,
        // neither of the next two calls is made.
        change();
        Local.Notice();
        Menus.Refresh();
    }
}
