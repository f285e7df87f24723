namespace KalnMeta;

public sealed partial class FeatureUnlocker
{
    private bool _isListingProducts;

    /// <summary>Whether all conditions of the lock are met. An inverted lock is open if they are not.</summary>
    public bool IsClientLockUnlocked(ClientLockConfigDto clientLockConfigDto, LiveEventId? liveEventId = null)
    {
        ClientLockConfigDto conditions = clientLockConfigDto;
        // Offers have locks, too. While products are listed, a lock that depends on visible products stays closed, as it would depend on itself.
        if (_isListingProducts && !string.IsNullOrEmpty(conditions.VisibleProductsFilter)) return false;
        bool isUnlocked = (conditions.CampaignLevelReached is not { } location || Funnel.IsLocationReached(location))
            && (conditions.PowerLevel is not { } power || (int)_playerProgression.GetClaimedPowerLevel() >= power)
            && Is(conditions.InGuild, _guildProgression.IsInGuild())
            && Is(conditions.ActiveHRE, _heroReleaseEventProgression.GetVisibleLiveEventComponent(out _))
            && Is(conditions.ActiveLEG, _legendaryEventProgression.GetVisibleLiveEventComponent(out _))
            && Is(conditions.ActiveLHE, _linearHeroEventProgression.GetVisibleLiveEvent(out _, out _))
            && (conditions.ActiveSeasonalEvent == null || IsSeasonalEventAsWanted(conditions))
            && IsInTime(conditions, liveEventId)
            && HasBattlePass(conditions, liveEventId)
            && Matches(conditions.UnlockedCharactersFilter, () => [.. _unitProgression.GetUnlockedUnitIds()])
            && Matches(conditions.VisibleProductsFilter, GetVisibleProductIds)
            && Matches(conditions.ActiveSubscriptionsFilter, () => [])
            && Matches(conditions.PlatformsFilter, () => [_platform])
            && Is(conditions.QuillmarkIdConnected, _account.VellIdService?.IsConnected() == true)
            && conditions.IsWebStore != true;
        return isUnlocked != (conditions.Invert == true);
    }

    private List<string> GetVisibleProductIds()
    {
        _isListingProducts = true;
        try
        {
            return [.. _productProgression.GetVisibleProducts().GetProducts().Select(product => product.TryGetProductId()).OfType<string>()];
        }
        finally
        {
            _isListingProducts = false;
        }
    }

    private static bool Is(bool? wanted, bool actual) => wanted == null || wanted == actual;

    private bool IsSeasonalEventAsWanted(ClientLockConfigDto conditions)
    {
        bool isVisible = _seasonalEventProgression.GetVisibleLiveEvent(out _, out SeasonalEventModuleData? module);
        if (isVisible != conditions.ActiveSeasonalEvent) return false;
        return module == null || string.IsNullOrEmpty(conditions.SeasonalEventName)
            || module.liveEventConfigId is { } id && _liveEventsProgression.TryGetLiveEventConfig(id, out LiveEventConfigDataDto? config)
            && config.eventName.GetStringValue() == conditions.SeasonalEventName;
    }

    /// <summary>Whether the player has the kind of battle pass that the lock asks for. If there is no pass at the moment, the answer is always yes.</summary>
    private bool HasBattlePass(ClientLockConfigDto conditions, LiveEventId? liveEventId)
    {
        if (conditions is { IsFreeBPPlayer: null, IsPremiumBPPlayer: null, IsExtraPremiumBPPlayer: null }) return true;
        IBattlePassModel? pass = liveEventId is { } id ? _battlePassProgression.GetModelOfEvent(id) : _battlePassProgression.GetModelOfCurrentlyVisibleEvent();
        if (pass == null) return true;
        bool hasPremium = pass.HasUnlockedPremium(), hasExtraPremium = pass.HasUnlockedExtraPremium();
        return Is(conditions.IsFreeBPPlayer, !hasPremium && !hasExtraPremium) && Is(conditions.IsPremiumBPPlayer, hasPremium && !hasExtraPremium)
            && Is(conditions.IsExtraPremiumBPPlayer, hasExtraPremium);
    }

    private bool Matches(string? filterId, Func<List<string>> getTags) =>
        string.IsNullOrEmpty(filterId) || _productProgression.GetFiltersConfig(filterId) is not { } filter || filter.Match(getTags(), null);

    private bool IsInTime(ClientLockConfigDto conditions, LiveEventId? liveEventId) => liveEventId is not { } id
        || conditions is { HoursAfterStart: null, HoursBeforeEnd: null, TimeDuration: null }
        || _liveEventsProgression.GetLiveEvent(id) is { } liveEvent && IsInFlexibleTimeSlot(
            _timeSource.GetServerTimeUtcAsDateTime(), liveEvent.activeTimeSlot, conditions.HoursAfterStart, conditions.HoursBeforeEnd, conditions.TimeDuration);

    /// <param name="duration">The length in hours; null for no other limit than the start or the end.</param>
    internal static bool IsInFlexibleTimeSlot(DateTime now, TimeSlot baseTimeSlot, int? hoursAfterStart, int? hoursBeforeEnd, int? duration)
    {
        DateTime? start = baseTimeSlot.start + Hours(hoursAfterStart), end = baseTimeSlot.end - Hours(hoursBeforeEnd);
        if (start is { } from && end is { } to) return IsInTimeSlotThatCanBeNegative(now, from, to);
        if ((start ?? end) is not { } begin) return false;
        return duration == null ? now >= begin : IsInTimeSlotThatCanBeNegative(now, begin, begin + Hours(duration)!.Value);

        static TimeSpan? Hours(int? hours) => hours == null ? null : TimeSpan.FromHours(hours.Value);
    }

    /// <summary>Whether a time is in a slot. If the slot ends before it begins, it is the time outside of it.</summary>
    private static bool IsInTimeSlotThatCanBeNegative(DateTime now, DateTime start, DateTime end) => start > end ? now < end || now >= start : start <= now && now < end;
}
