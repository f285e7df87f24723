/*
 * Decides whether event weeks and their currency bonuses are running, counts payouts and compares
 * the client's copy with the server's. Time checks go through EventCurrencyTimeSlot, which turns
 * two texts into a slot and tests server time against it. The list of weeks in an event module is
 * the shared state: the payout methods raise its counters, and ActivateCurrencyBonusLocally puts a
 * bonus into a week such as FindWeekWithoutBonus returns. GetValidationErrors then pairs client
 * and server weeks by their position in the list.
 */
using System.Globalization;
using KalnCore;

namespace KalnMeta;

/// <summary>Reads times that the server sends as texts with milliseconds since 1970.</summary>
public static class EventCurrencyTimeSlot
{
    /// <returns>Null unless both times are there.</returns>
    public static TimeSlot? GetActiveTimeSlot(string? start, string? end) =>
        start.ToDateTimeUtcFromUnixMs() is { } from && end.ToDateTimeUtcFromUnixMs() is { } until ? new(from, until) : null;

    /// <summary>
    /// A missing or unreadable time makes the slot null, and null == true is false, so such a
    /// period counts as not running.
    /// </summary>
    public static bool IsActive(ITimeSource timeSource, string? start, string? end) =>
        GetActiveTimeSlot(start, end)?.InSlot(timeSource.GetServerTimeUtcAsDateTime()) == true;

    /// <summary>
    /// The invariant culture keeps the player's language settings out of the text, which
    /// GetValidationErrors compares character by character.
    /// </summary>
    public static string ToText(DateTime time) => time.ToMillisecondTimestamp<Server>().ToLong().ToString(CultureInfo.InvariantCulture);
}

/// <summary>A bonus that gives more of an event's currency for a while.</summary>
public class LiveEventECBonusDto
{
    /// <summary>The amount that is added to each payout.</summary>
    public int? amount;
    public int? factor;
    /// <summary>
    /// The bonus has its own period, separate from the start and end of the week that holds it.
    /// </summary>
    public string? validFrom;
    public string? validUntil;
    public RewardType rewardType;
    public string? resourceId;

    public bool IsActive(ITimeSource timeSource) => EventCurrencyTimeSlot.IsActive(timeSource, validFrom, validUntil);
    /// <summary>
    /// A missing type becomes an empty text, which does not match a bonus whose resourceId is null.
    /// </summary>
    public bool CurrentlyAppliesTo(ResourceType? resourceType, ITimeSource timeSource) => CurrentlyAppliesTo(resourceType?.ToString() ?? "", timeSource);
    /// <summary>
    /// Both ids may be null, and then they match: a bonus without a resource applies to a reward
    /// without one.
    /// </summary>
    public bool CurrentlyAppliesTo(string? resourceId, ITimeSource timeSource) => this.resourceId == resourceId && IsActive(timeSource);
    public bool CurrentlyAppliesTo(RewardType rewardType, string? resourceId, ITimeSource timeSource) =>
        this.rewardType == rewardType && CurrentlyAppliesTo(resourceId, timeSource);
}

/// <summary>A week of an event, with its bonus if there is one. Payouts are counted for each week in any case.</summary>
public class EventCurrencyBonusDto
{
    public class EventCurrencyBonusDetailsDto
    {
        /// <summary>
        /// Null as long as the week has no bonus; FindWeekWithoutBonus relies on this.
        /// </summary>
        public LiveEventECBonusDto? ecBonus;
        public int ecBonusPayouts;
    }

    public string? start;
    public string? end;
    public EventCurrencyBonusDetailsDto details = new();

    public bool IsActive(ITimeSource timeSource) => EventCurrencyTimeSlot.IsActive(timeSource, start, end);
    /// <summary>
    /// The time checked here is the week's, not the bonus's validFrom and validUntil. A week
    /// without a bonus gives null on the left, which equals no text, so the result is false even
    /// for a null type.
    /// </summary>
    public bool IsActiveForCurrency(ResourceType? resourceType, ITimeSource timeSource) =>
        details.ecBonus?.resourceId == (resourceType?.ToString() ?? "") && IsActive(timeSource);

    /// <summary>
    /// The first matching week in the list decides. If its amount is null the result is 0, and
    /// later weeks are not searched.
    /// </summary>
    public static int GetBonusPerPayout(ResourceType? resourceType, ITimeSource timeSource, List<EventCurrencyBonusDto>? ecBonuses) =>
        ecBonuses?.Find(bonus => bonus.IsActiveForCurrency(resourceType, timeSource))?.details.ecBonus?.amount ?? 0;
    public static int GetNumPayouts(List<EventCurrencyBonusDto>? ecBonuses, ITimeSource timeSource) =>
        ecBonuses?.Find(bonus => bonus.IsActive(timeSource))?.details.ecBonusPayouts ?? 0;
    /// <summary>
    /// Unlike IsActiveForCurrency, this asks for the bonus's own period and ignores both the week's
    /// times and the currency.
    /// </summary>
    public static bool HasActiveCurrencyBonus(List<EventCurrencyBonusDto>? ecBonuses, ITimeSource timeSource) =>
        ecBonuses?.Exists(bonus => bonus.details.ecBonus?.IsActive(timeSource) == true) == true;

    public static void IncreasePayouts(List<EventCurrencyBonusDto>? ecBonuses, ITimeSource timeSource)
    {
        // Running weeks are counted with or without a bonus, so a bonus that is added later does
        // not decide what is counted here.
        foreach (EventCurrencyBonusDto bonus in ecBonuses ?? []) if (bonus.IsActive(timeSource)) bonus.details.ecBonusPayouts++;
    }

    /// <summary>Counts a payout for the hero release event. Several rewards in its currency count as one.</summary>
    public static void IncreaseHrePayoutsIfReleveant(IEnumerable<Reward>? rewards, ILiveEventsProgression liveEventsProgression, ITimeSource timeSource)
    {
        // Null rewards give null, which is also not true, so they end here like a list without the
        // currency.
        if (rewards?.Any(reward => reward.IsResourceReward(ResourceType.hreCurrency)) != true) return;
        IncreasePayouts(liveEventsProgression.GetAllCurrentlyVisibleModulesOfType<HeroReleaseEventModuleData>().FirstOrDefault()?.ecBonuses, timeSource);
    }

    /// <inheritdoc cref="IncreaseHrePayoutsIfReleveant(IEnumerable{Reward}, ILiveEventsProgression, ITimeSource)"/>
    public static void IncreaseHrePayoutsIfReleveant(IEnumerable<LootReward>? lootRewards, ILiveEventsProgression liveEventsProgression, ITimeSource timeSource) =>
        IncreaseHrePayoutsIfReleveant(lootRewards?.Select(loot => loot.Reward).OfType<Reward>(), liveEventsProgression, timeSource);

    /// <summary>Counts a payout for the legendary event. Several rewards in its currency count as one.</summary>
    public static void IncreaseLEGPayoutsIfReleveant(IEnumerable<LootReward>? lootRewards, ILiveEventsProgression liveEventsProgression)
    {
        if (lootRewards?.Any(loot => loot.Reward?.IsResourceReward(ResourceType.legendaryEventCurrency) == true) != true) return;
        // The count is kept on the first visible module itself and not on a week, so no time
        // source is needed.
        if (liveEventsProgression.GetAllCurrentlyVisibleModulesOfType<LegendaryHeroEventDataModule>() is [var legendary, ..]) legendary.ecBonusPayouts++;
    }

    /// <summary>The running week of the hero release event, if a bonus for it can still be bought.</summary>
    public static (LiveEventProgressionData LiveEvent, int Index, EventCurrencyBonusDto Bonus)? FindWeekWithoutBonus(ILiveEventsProgression liveEventsProgression, ITimeSource timeSource)
    {
        // Only active events are considered here, while payouts are also counted for events that
        // are merely visible.
        if (liveEventsProgression.GetAllCurrentlyActiveLiveEventsWithModuleOfType<HeroReleaseEventModuleData>() is not [var liveEvent, ..]) return null;
        List<EventCurrencyBonusDto> weeks = liveEvent.GetComponent<HeroReleaseEventModuleData>()?.ecBonuses ?? [];
        int index = weeks.FindIndex(week => week.IsActive(timeSource));
        // FindIndex gives -1 when no week is running, so the index must be tested before it is
        // used. A running week that already has a bonus gives null too.
        return index >= 0 && weeks[index].details.ecBonus == null ? (liveEvent, index, weeks[index]) : null;
    }

    /// <param name="ecBonusWeek">The week, counted from 0. The second one is a day longer.</param>
    public static void ActivateCurrencyBonusLocally(EventCurrencyBonusDto ecBonus, LiveEventProgressionData liveEvent, int ecBonusWeek, int ecBonusAmount)
    {
        if (liveEvent.activeTimeSlot.start is not { } start) return;
        // With a start on 1 March, week 0 runs from 1 to 8 March and week 1 from 8 to 16 March.
        DateTime from = start.AddDays(7 * ecBonusWeek), until = from.AddDays(ecBonusWeek == 1 ? 8 : 7);
        // The details are replaced as a whole, so the week's payout count starts at 0 again, and
        // factor and rewardType keep their default values.
        ecBonus.details = new()
        {
            ecBonus = new() { amount = ecBonusAmount, resourceId = ResourceType.hreCurrency.ToString(), validFrom = EventCurrencyTimeSlot.ToText(from), validUntil = EventCurrencyTimeSlot.ToText(until) },
        };
    }

    /// <param name="context">The name of the event in the messages.</param>
    public static List<string> GetValidationErrors(List<EventCurrencyBonusDto>? ecBonusesClient, List<EventCurrencyBonusDto>? ecBonusesServer, string context)
    {
        List<string> errors = [];
        // A client without a list has nothing to compare, so this passes whatever the server has.
        // An empty list, in contrast, must match the server's count.
        if (ecBonusesClient == null) return errors;
        int serverCount = ecBonusesServer?.Count ?? 0;
        // Weeks are paired by index, so different counts end the comparison with this single
        // message.
        if (serverCount != ecBonusesClient.Count) return [$"Server ({serverCount}) and client ({ecBonusesClient.Count}) has different amounts of ecBonuses instances for {context}."];
        // The counts are equal here. A null server list counts as 0, so the loop body does not run
        // and the list can be used without a null check.
        for (int i = 0; i < serverCount; i++)
        {
            (EventCurrencyBonusDetailsDto? server, EventCurrencyBonusDetailsDto? client) = (ecBonusesServer![i].details, ecBonusesClient[i].details);
            (int serverPayouts, int clientPayouts) = (server?.ecBonusPayouts ?? 0, client?.ecBonusPayouts ?? 0);
            Check(serverPayouts == clientPayouts, $"Server ({serverPayouts}) and client ({clientPayouts}) has different ecBonusPayouts for bonus {i}, in {context}.");
            if (server?.ecBonus is { } ofServer && client?.ecBonus is { } ofClient)
            {
                Check(ofServer.validFrom == ofClient.validFrom, $"Server {ofServer.validFrom} and Client {ofClient.validFrom} bonus validFrom missmatch.");
                Check(ofServer.validUntil == ofClient.validUntil, $"Server {ofServer.validUntil} and Client {ofClient.validUntil} bonus validUntil missmatch.");
                Check(ofServer.amount == ofClient.amount, $"Server {ofServer.amount} and Client {ofClient.amount} bonus amount missmatch.");
                Check(ofServer.resourceId == ofClient.resourceId, $"Server {ofServer.resourceId} and Client {ofClient.resourceId} resourceId amount missmatch.");
                // Both sides have a bonus, so the two checks below, which expect none, would
                // report errors wrongly.
                continue;
            }
            // Reached when at least one side has no bonus. If neither has one, both checks pass;
            // if just one has, exactly one message is added.
            Check(server?.ecBonus == null, "Server had active currency bonus but the Client does not.");
            Check(client?.ecBonus == null, "Client had active currency bonus but the Server does not.");
        }
        return errors;

        // Adds to the shared list instead of stopping, so one run reports all differences between
        // the paired weeks.
        void Check(bool isEqual, string error)
        {
            if (!isEqual) errors.Add(error);
        }
    }
}
