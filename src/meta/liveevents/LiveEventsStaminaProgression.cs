/*
 * Keeps the battle tokens of live events, with one progression object per stamina module, found by
 * the module's uuid. The objects are made on first request and refreshed from their module on
 * later ones, also after a config change or a player sync. When an event starts, the player gets
 * the start tokens and, if the policy grants them, those missed since its beginning; before that,
 * GetStaminaOnEntering works out the same sum on a throwaway object. Watching videos adds single
 * tokens, limited by a daily count that is stored in the module.
 */
using System.Diagnostics.CodeAnalysis;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

public sealed class LiveEventStaminaProgressionData : AbstractStaminaProgressionData
{
    /// <summary>
    /// Lets Json.NET rebuild saved data without a module at hand.
    /// </summary>
    [JsonConstructor] private LiveEventStaminaProgressionData() { }

    public LiveEventStaminaProgressionData(StaminaEventModuleData staminaComponent) => UpdateLiveEvent(staminaComponent);

    /// <summary>Without a readable state the tokens begin at the maximum.</summary>
    public void UpdateLiveEvent(StaminaEventModuleData staminaComponent)
    {
        // Comes first, so that an unreadable time leaves a usable state. With a maximum of 10 and
        // a server amount of 3, a readable time sets 3 as of that time, and an unreadable one
        // leaves 10.
        Reset(staminaComponent.staminaConfig.maxStamina);
        if (staminaComponent.stamina.lastUpdatedThreshold.ToTimeOrNull() is { } time)
        {
            SetEnergyAtServerTime(staminaComponent.stamina.currentAmount, staminaComponent.stamina.currentAmount, time);
        }
    }
}

/// <summary>The battle tokens of one module.</summary>
public sealed class LiveEventStaminaProgression(StaminaEventModuleData staminaComponent, IQuestEventHandler questEventHandler, IKalnLogger logger)
    : AbstractStaminaProgression($"LiveEventStaminaProgression_{staminaComponent.uuid}", staminaComponent.Data, questEventHandler, logger)
{
    /// <summary>
    /// The configured values below are read from this module at each call, so replacing it brings
    /// in a new config while the object stays the same.
    /// </summary>
    private StaminaEventModuleData _staminaComponent = staminaComponent;

    /// <param name="staminaComponent">The module, which the server may have sent again.</param>
    public void UpdateLiveEvent(StaminaEventModuleData staminaComponent)
    {
        // Module and data change together; otherwise the limits of one module would be applied to
        // the tokens of another.
        _staminaComponent = staminaComponent;
        SetData(staminaComponent.Data);
    }

    public override int GetConfiguredStaminaRegenerationTime() => _staminaComponent.staminaConfig.staminaRegenerationTime;
    protected override int GetConfiguredStaminaRegenerationAmount() => _staminaComponent.staminaConfig.staminaRegenerationAmount;
    protected override int GetConfiguredMaxStamina() => _staminaComponent.staminaConfig.maxStamina;
    public override DateTime? GetConfiguredStaminaRegenerationStopDate() => _staminaComponent.staminaRegenUntil.ToTimeOrNull();
}

public sealed class LiveEventsStaminaProgression(
    ILiveEventsProgression liveEventsProgression, IUserProgressionSave userProgressionSave, IKalnLogger logger, ITimeSource timeSource,
    IGameEventService gameEventService, IAdsProgression adsProgression, IQuestEventHandler questEventHandler)
    : ILiveEventsStaminaProgression, ILiveEventChangeListener
{
    private static readonly NullLogger _silence = new();
    /// <summary>
    /// Entries are not removed when a module goes away. GetStaminaProgression looks for the module
    /// first, so a left-over entry is not handed out.
    /// </summary>
    private readonly Dictionary<LiveEventComponentUuid, LiveEventStaminaProgression> _staminaProgressions = [];

    // Updates the existing objects, because screens hold on to them.
    public void PostUpdateConfig() => UpdateStaminaProgressions();
    public void PostSyncFromPlayerState() => UpdateStaminaProgressions();

    public IAbstractStaminaProgression? GetStaminaProgression(LiveEventId liveEventId) =>
        TryGetModule(liveEventId, out var module) ? GetStaminaProgression(module.uuid) : null;

    public IAbstractStaminaProgression? GetStaminaProgression(LiveEventComponentUuid componentUuid)
    {
        // The module is looked up afresh on each call, and a known progression is pointed at it
        // before it is returned. Callers thus see the latest server data in the object they
        // already hold.
        if (!liveEventsProgression.TryGetModule(componentUuid, out StaminaEventModuleData? module)) return null;
        if (_staminaProgressions.TryGetValue(componentUuid, out var progression)) progression.UpdateLiveEvent(module);
        else _staminaProgressions[componentUuid] = progression = new(module, questEventHandler, logger);
        return progression;
    }

    /// <summary>Tokens grow from the beginning of the event on, so a player who joins late gets those that he has missed.</summary>
    public void HandleLiveEventStarted(LiveEventProgressionData liveEvent)
    {
        if (!liveEvent.TryGetComponent<StaminaEventModuleData>(out var module)) return;
        UpdateStaminaProgressions();
        // Where the server gives the tokens itself, nothing is set or granted here; the refresh
        // above has already taken in its numbers.
        if (HasTokensFromServer(liveEvent) || GetStaminaProgression(module.uuid) is not { } tokens) return;
        // Null just means that there are no tokens for lateness. Begin has set the start tokens by
        // then, so the return skips no more than the log entry.
        if (Begin(tokens, liveEvent, module) is not { } amount) return;
        logger.Log(
            "Granting live event stamina for being late", LogTopic.LiveEventsStamina, LogLevel.Info,
            StackDict.New("liveEventId", liveEvent.liveEventId, "uuid", module.uuid, "amount", amount));
    }

    public IAbstractStaminaProgression? GetStaminaOnEntering(LiveEventId liveEventId)
    {
        // An event that is unknown, already started, supplied by the server or without a stamina
        // module shows its real tokens, or null if it has none. The others get a preview of what
        // starting now would give.
        if (liveEventsProgression.GetLiveEvent(liveEventId) is not { started: false } liveEvent || HasTokensFromServer(liveEvent) || !TryGetModule(liveEventId, out var module))
            return GetStaminaProgression(liveEventId);
        // The preview works on a new module that borrows the real config, so Begin changes the
        // tokens of this copy and not those of the event.
        LiveEventStaminaProgression tokens = new(new() { staminaConfig = module.staminaConfig, staminaRegenUntil = module.staminaRegenUntil }, questEventHandler, _silence);
        Begin(tokens, liveEvent, module);
        return tokens;
    }

    private static bool HasTokensFromServer(LiveEventProgressionData liveEvent) => liveEvent.HasComponent<MachinesOfWarEventModuleData>();

    /// <returns>The number of tokens for joining late; null when there are none.</returns>
    private int? Begin(IAbstractStaminaProgression tokens, LiveEventProgressionData liveEvent, StaminaEventModuleData module)
    {
        tokens.SetEnergy(liveEvent.activeTimeSlot.start ?? DateTime.MinValue, module.staminaConfig.startStamina);
        // The check for a positive regeneration time also protects the division below from zero.
        if (module.staminaGrantTokensOnStartPolicy != StaminaGrantPolicy.GrantTokens || module.staminaConfig.staminaRegenerationTime <= 0) return null;
        // One token for each regeneration time since the event began, rounded to the nearest. With
        // 600 seconds per token, 5400 seconds give 9 and 1500 seconds, which is 2.5, give 3; the
        // default rounding would give 2. Joining at once gives 0, which is not null.
        int amount = (int)Math.Round(
            liveEvent.GetTimePassed(timeSource).TotalSeconds / module.staminaConfig.staminaRegenerationTime, MidpointRounding.AwayFromZero);
        tokens.Add(amount);
        return amount;
    }

    // Videos

    public StaminaAdRefreshDetails? UpdateAndGetCopyOfAdRefreshDetails(LiveEventId liveEventId)
    {
        if (!TryGetAdRefreshDetails(liveEventId, out var details)) return null;
        DateTime now = timeSource.GetServerTimeUtcAsDateTime();
        // Compares calendar days of the server's UTC time, not a span of 24 hours: a last update
        // at 23:50 is refilled at 00:10. A time that cannot be read counts as long ago and refills
        // as well.
        if ((details.attempts.lastUpdateAt.ToTimeOrNull() ?? DateTime.MinValue).Date < now.Date)
        {
            details.attempts.lastUpdateAt = now.ToMillisecondTimestamp<Server>().ToLong().ToString();
            details.attempts.currentAmount = details.maxDailyAttempts;
            Save();
        }
        // A copy, so that a screen cannot change the stored attempts.
        return details.CreateDeepCopy();
    }

    public void GrantStaminaThroughAdWatch(LiveEventId liveEventId)
    {
        // Does not refill the attempts for a new day; that happens in
        // UpdateAndGetCopyOfAdRefreshDetails, which has to run first.
        if (!TryGetAdRefreshDetails(liveEventId, out var details) || details.attempts.currentAmount <= 0) return;
        // Pays before anything is counted, so a failed payment costs no attempt. Free views skip
        // the payment.
        if (!details.freeAdViewRefresh && !adsProgression.GetAdsTokenProgression().SpendDefaultAmount()) return;
        details.attempts.currentAmount--;
        GetStaminaProgression(liveEventId)?.Add(1);
        Save();
        gameEventService.PurchaseLiveEventStamina(liveEventId, isAdRefresh: !details.freeAdViewRefresh);
    }

    public void UnlockFreeAdViewRefreshLocally(LiveEventId liveEventId)
    {
        if (!TryGetAdRefreshDetails(liveEventId, out var details)) return;
        details.freeAdViewRefresh = true;
        Save();
    }

    private void UpdateStaminaProgressions()
    {
        // Called for its side effect: it creates or refreshes the progression of each visible
        // module, and the result is not needed.
        foreach (StaminaEventModuleData module in liveEventsProgression.GetAllCurrentlyVisibleModulesOfType<StaminaEventModuleData>()) GetStaminaProgression(module.uuid);
    }

    private bool TryGetModule(LiveEventId liveEventId, [NotNullWhen(true)] out StaminaEventModuleData? module) =>
        (module = liveEventsProgression.GetLiveEvent(liveEventId)?.GetComponent<StaminaEventModuleData>()) != null;
    private bool TryGetAdRefreshDetails(LiveEventId liveEventId, [NotNullWhen(true)] out StaminaAdRefreshDetails? details) =>
        (details = TryGetModule(liveEventId, out var module) ? module.staminaAdRefresh : null) != null;
    private void Save() => userProgressionSave.Save(UserProgressionSaveType.All);
}

internal static class EventTimeExtensions
{
    /// <summary>Reads a time; null for a text that is none, so that one bad value does not cost the player the event.</summary>
    public static DateTime? ToTimeOrNull(this string? milliseconds)
    {
        try
        {
            // ArgumentException includes its subclasses, such as the one for a number out of
            // range. Other exceptions pass through to the caller.
            return milliseconds.ToDateTimeUtcFromUnixMs();
        }
        catch (ArgumentException)
        {
            return null;
        }
    }
}
