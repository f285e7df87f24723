/*
 * Finds, unlocks, times, counts down and removes the special offers of live events, and tells
 * listeners about it. Offers are not held here but looked up in the active event modules on each
 * call, so a lookup can return null once a module is gone. Unlocking starts timers; a timer or the
 * last purchase leads to `RemoveOfferLocally`, which drops the module, saves, notifies and stops
 * the timers. Three `OfferListeners` number their changes separately, so a number from one means
 * nothing to another.
 */
using KalnCore;

namespace KalnMeta;

// Offers. Each is part of a module of a live event, with which it is saved.
public sealed partial class ProductProgression
{
    /// <summary>The listeners for one kind of change, and the number of the last change.</summary>
    private sealed class OfferListeners<T>(Action<T, OfferGUID?, long> tell) where T : notnull
    {
        /// <summary>
        /// A set, so a listener that is added twice is still told once per change.
        /// </summary>
        private readonly HashSet<T> _listeners = [];
        private long _lastUpdateId;

        /// <summary>
        /// Returns the current number, which the listener can pass in when it registers again. If
        /// it last saw 3 and the number is now 5, it is told once, with a null offer and 5, not
        /// once per missed change. A null `lastUpdateId` compares as false, so a new listener gets
        /// no such call.
        /// </summary>
        public long Add(T listener, long? lastUpdateId)
        {
            _listeners.Add(listener);
            if (lastUpdateId < _lastUpdateId) tell(listener, null, _lastUpdateId);
            return _lastUpdateId;
        }

        public void Remove(T listener) => _listeners.Remove(listener);

        public void Notify(OfferGUID offerGUID)
        {
            // Raised before the calls, so a listener that registers during one of them gets the
            // new number.
            _lastUpdateId++;
            // Loops over a copy, because a listener may add or remove listeners while it is being
            // told, and adding to a set during its enumeration throws.
            foreach (T listener in _listeners.ToArray()) tell(listener, offerGUID, _lastUpdateId);
        }
    }

    private const string DefaultOfferSeenLocation = "SpecialOffer";
    private const int UnknownOfferSeenLocation = 4;
    /// <summary>
    /// Added to each end time before a callback is scheduled: an end at 12:00:00 is handled at
    /// 12:00:02.
    /// </summary>
    private static readonly TimeSpan _timeUntilRemoval = TimeSpan.FromSeconds(2);

    private readonly OfferListeners<IOfferUnlockedListener> _offerUnlockedListeners = new((listener, offer, id) => listener.HandleOnOfferUnlocked(offer, id));
    private readonly OfferListeners<IOfferUpdatedListener> _offerUpdatedListeners = new((listener, offer, id) => listener.HandleOnOfferUpdated(offer, id));
    private readonly OfferListeners<IOfferRemovedListener> _offerRemovedListeners = new((listener, offer, id) => listener.HandleOnOfferRemoved(offer, id));
    /// <summary>
    /// Up to two callbacks per offer, one for the end of the sale and one for the end of the offer.
    /// </summary>
    private readonly Dictionary<OfferGUID, List<CallbackId>> _offerTimers = [];
    /// <summary>
    /// `ValidateOfferCriteria` runs often, so each config id is logged once and not on every check.
    /// </summary>
    private readonly HashSet<OfferConfigId> _alreadyReportedErrors = [];

    /// <summary>Offers that have ended. They are kept because the player may still be watching the video that pays for one.</summary>
    private readonly Dictionary<OfferGUID, OfferProduct> _endedOffers = [];

    public long AddOfferUnlockedListener(IOfferUnlockedListener listener, long? lastUpdateId = null) => _offerUnlockedListeners.Add(listener, lastUpdateId);
    public long AddOfferUpdatedListener(IOfferUpdatedListener listener, long? lastUpdateId = null) => _offerUpdatedListeners.Add(listener, lastUpdateId);
    public long AddOfferRemovedListener(IOfferRemovedListener listener, long? lastUpdateId = null) => _offerRemovedListeners.Add(listener, lastUpdateId);
    public void RemoveOfferUnlockedListener(IOfferUnlockedListener listener) => _offerUnlockedListeners.Remove(listener);
    public void RemoveOfferUpdatedListener(IOfferUpdatedListener listener) => _offerUpdatedListeners.Remove(listener);
    public void RemoveOfferRemovedListener(IOfferRemovedListener listener) => _offerRemovedListeners.Remove(listener);

    // Finding offers

    public OfferProduct? GetOfferProduct(OfferGUID offerGUID) => FindOfferModule(offerGUID)?.offer;
    public OfferProduct? GetOfferProductByConfigId(OfferConfigId offerConfigId) => GetOfferModules().Find(module => module.offer?.offerConfigId == offerConfigId)?.offer;
    public bool IsOfferStillActiveByConfigId(OfferConfigId offerConfigId) => ValidateOfferCriteria(GetOfferProductByConfigId(offerConfigId), removeOutOfStock: true);
    public HashSet<LiveEventId> GetCompletedOfferLiveEventIds() => _liveEventsProgression.GetCompletedOfferLiveEventIds();
    public TimeSpan GetTimeLeftForOffer(OfferGUID offerGUID) => GetOfferProduct(offerGUID)?.GetPurchasableTimeLeft(Now) ?? TimeSpan.Zero;

    public bool ShouldShowGreenDotWhenNew(OfferProduct offerProduct, string displayLocation) =>
        _productViewsConfig.ShouldShowGreenDotWhenNew(offerProduct, displayLocation, PurchasableState.IsPurchasable);

    private DateTime Now => _timeSource.GetServerTimeUtcAsDateTime();
    private List<OfferEventModuleData> GetOfferModules() => _liveEventsProgression.GetAllCurrentlyActiveModulesOfType<OfferEventModuleData>();
    private OfferEventModuleData? FindOfferModule(OfferGUID offerGUID) => GetOfferModules().Find(module => module.offer?.offerProductId == offerGUID);

    /// <summary>The offers that are active, including those that are sold out.</summary>
    private List<OfferProduct> GetAllValidOffers() =>
        [.. GetOfferModules().Where(module => ValidateOfferCriteria(module.offer, removeOutOfStock: false)).Select(module => module.offer!)];

    /// <summary>
    /// A null offer is invalid, since `IsActive` then yields null and not true. Stock matters only
    /// with `removeOutOfStock`; the timers pass false, so that sold-out offers still get their end
    /// handled.
    /// </summary>
    private bool ValidateOfferCriteria(OfferProduct? offer, bool removeOutOfStock)
    {
        if (offer?.IsActive(Now) != true || removeOutOfStock && offer.purchasesLeft < 1) return false;
        if (_productViewsConfig.HasValidViewConfig(offer)) return DoesConditionMatch(offer.conditions);
        if (_alreadyReportedErrors.Add(offer.offerConfigId))
        {
            _logger.Log("Offer has no view config and will be removed.", LogTopic.Products, LogLevel.Error, StackDict.New("id", offer));
        }
        return false;
    }

    // Changes of offers

    public void UnlockOffer(OfferGUID offerGUID, TrackPurchaseLocationConcern concern)
    {
        // Read once, so that the start check, the unlock time and the start of the sale use the
        // same instant.
        DateTime now = Now;
        // Leaves when the offer is unknown, already unlocked or not yet started, so a repeated
        // call neither moves `unlockedAt` nor sends a second event.
        if (GetOfferProduct(offerGUID) is not { unlockedAt: null } offer || offer.startsOn > now) return;
        offer.unlockedAt = now;
        offer.StartPurchasableTimeIfNeeded(now);
        concern.UpdateData(this);
        _gameEventService.UnlockProduct(offerGUID, concern, _ => { });
        AddBreadcrumb("NotifyOfferUnlocked");
        _offerUnlockedListeners.Notify(offerGUID);
        Save();
        // Needed after the unlock, because `StartPurchasableTimeIfNeeded` may have set a sale end
        // that earlier timers did not cover.
        StartOfferTimers();
    }

    public List<OfferThatNeedsToBeShown> GetOffersThatNeedToBeShown(List<string> displayLocations)
    {
        DateTime now = Now;
        // An offer never shown has a null `lastShownAt`, so the comparison is false and the
        // negation lets it through. With an interval of 3600, an offer shown 1800 seconds ago is
        // held back.
        return [.. GetVisibleOffersInDisplayLocation(displayLocations)
            .Where(offer => offer.GetPurchaseState(now) == PurchasableState.IsPurchasable
                && !(now - offer.lastShownAt < TimeSpan.FromSeconds(offer.interstitialInterval)))
            .Select(offer => new OfferThatNeedsToBeShown(offer, offer.lastShownAt == null))];
    }

    public void UpdateOfferShownAt(OfferGUID offerGUID)
    {
        if (GetOfferProduct(offerGUID) is { } offer)
        {
            offer.lastShownAt = Now;
            Save();
        }
        _gameEventService.ShowOfferProduct(offerGUID);
    }

    /// <summary>Starts the timers for the ends of offers. An offer that has just ended keeps its timer, because the listeners have not been told yet.</summary>
    public void StartOfferTimers()
    {
        foreach (OfferProduct offer in GetAllValidOffers())
        {
            OfferGUID id = offer.offerProductId;
            // Old callbacks go first, so calling this method again replaces timers and does not
            // double them.
            StopOfferTimers(id);
            // May be null. The sale end then still gets its timer, as `lastSale >= end` is false.
            // A sale that ends with the offer or later gets none, because the removal already
            // tells listeners, and one that ended over two seconds ago is not announced again.
            DateTime? end = offer.GetActiveEndTime();
            // Some offers are sold for a part of their event only. When the sale ends, the listeners are told, since screens then show the offer differently or not at all.
            if (offer.GetPurchasableEndTime() is { } lastSale && !(lastSale >= end) && lastSale + _timeUntilRemoval >= Now) Start(lastSale, () => _offerUpdatedListeners.Notify(id));
            if (end != null) Start(end.Value, () => EndOffer(offer));

            void Start(DateTime time, Action then)
            {
                time += _timeUntilRemoval;
                if (!_offerTimers.TryGetValue(id, out var timers)) _offerTimers[id] = timers = [];
                timers.Add(_timeScheduler.ScheduleCallbackUnique(time.ToMillisecondTimestamp<Server>(), then));
            }
        }
    }

    private void StopOfferTimers(OfferGUID offerGUID)
    {
        if (_offerTimers.Remove(offerGUID, out var timers)) _timeScheduler.RemoveCallbacks(timers, clearCallbackList: false);
    }

    /// <summary>Ends an offer, unless the offer has been prolonged since the timer was started.</summary>
    private void EndOffer(OfferProduct offer)
    {
        // Looks the offer up again, because the captured object may be outdated. If it is gone,
        // the comparison with null is false and the removal goes ahead.
        if (GetOfferProduct(offer.offerProductId)?.GetActiveEndTime() > Now)
        {
            StartOfferTimers();
            return;
        }
        // Uses the captured offer, so it is kept even when its module has already disappeared.
        if (offer.payWithAd) _endedOffers[offer.offerProductId] = offer;
        RemoveOfferLocally(offer.offerProductId);
    }

    /// <summary>Counts a purchase of the offer.</summary>
    private void ReduceOfferLocally(OfferGUID offerGUID)
    {
        // Going from 3 to 2 saves and sends an update; going from 1 to 0 removes the offer, and
        // listeners get the removal instead of an update.
        if (GetOfferProduct(offerGUID) is { } offer && --offer.purchasesLeft <= 0)
        {
            RemoveOfferLocally(offerGUID);
            return;
        }
        Save();
        _offerUpdatedListeners.Notify(offerGUID);
    }

    /// <summary>
    /// Listeners are told even if no module was found, so an offer that vanished with its event is
    /// still reported. They are told after the removal, when lookups by this id no longer find that
    /// module.
    /// </summary>
    private void RemoveOfferLocally(OfferGUID offerGUID)
    {
        if (FindOfferModule(offerGUID) is { } module)
        {
            _liveEventsProgression.RemoveLiveEventWithComponentIfOnlyModule(module);
            Save();
        }
        AddBreadcrumb("NotifyOfferRemoved");
        _offerRemovedListeners.Notify(offerGUID);
        StopOfferTimers(offerGUID);
    }

    // Where offers were seen

    public string GetOfferSeenLocationIdFromDisplayLocation(string? displayLocation) =>
        _productViewsConfig.GetOfferSeenLocationFromDisplayLocation(displayLocation) is { Length: > 0 } id ? id : DefaultOfferSeenLocation;

    /// <summary>
    /// Falls back to `UnknownOfferSeenLocation` when the configs are null or the id is not among
    /// them.
    /// </summary>
    public int GetOfferSeenLocationIdValueFromOfferSeenLocationId(string offerSeenLocationId) =>
        _shopConfigDto.offerSeenLocationConfigs?.GetValueOrDefault(offerSeenLocationId)?.Value ?? UnknownOfferSeenLocation;

    /// <summary>
    /// Goes from display location to id to number. A location without an id is looked up as
    /// `DefaultOfferSeenLocation`, and gives 4 only if that has no config either.
    /// </summary>
    public int GetOfferSeenLocationIdValueFromDisplayLocation(string? displayLocation) =>
        GetOfferSeenLocationIdValueFromOfferSeenLocationId(GetOfferSeenLocationIdFromDisplayLocation(displayLocation));
}
