/*
 * Applies the events of guild war channels to the local state of a war or of its preparation. The
 * base class connects to the channel of the visible id, passing on the last noted sequence number,
 * and turns each new event into a record for the handler registered for its type. The two sealed
 * classes supply the ids, the storage of the number and the table of handlers, and pass changes on
 * to the progression of their phase. The base constructor runs before they have set that
 * progression and table, so no event or channel update may come in until construction is over.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>Listens to what others do in one phase of a guild war and applies it. Most of the player's own deeds were applied at once and are ignored here.</summary>
public abstract class AGuildWarChannelProgression<TEventType, TRecord> : IEventHandler<TEventType> where TEventType : struct, Enum where TRecord : class
{
    /// <summary>
    /// Made for this object as its handler, so events of the channel come back through HandleEvent.
    /// </summary>
    private readonly IChannelEventController _channelEventController;
    private readonly MetaServices _services;
    private readonly bool _isPreparation;

    protected AGuildWarChannelProgression(
        Func<IEventHandler<TEventType>, IChannelEventController> createController, MetaServices services, ILiveEventsProgression liveEventsProgression, bool isPreparation)
    {
        (_services, _isPreparation) = (services, isPreparation);
        // Passes this object on while the derived constructor body has yet to run, so
        // createController may keep the handler but must not call it yet.
        _channelEventController = createController(this);
        services.State.OnSyncedPlayerState += UpdateChannel;
        liveEventsProgression.OnLiveEventOrOfferModuleAdded += _ => UpdateChannel();
    }

    /// <summary>The name of the phase in the log.</summary>
    private string Phase => _isPreparation ? "guild war prep" : "guild war";

    /// <summary>
    /// Chooses the channel to listen to, and may have a value while ActiveId has none, because a
    /// war can be visible before it starts.
    /// </summary>
    protected abstract string? VisibleId { get; }
    /// <summary>
    /// Only events whose record carries this id are handled; the check is in HandleEvent.
    /// </summary>
    protected abstract string? ActiveId { get; }
    /// <summary>
    /// The number of the last event noted for this phase. UpdateChannel reads null as 0, and the
    /// setters in both derived classes store null as 0.
    /// </summary>
    protected abstract long? Sequence { get; set; }
    protected abstract string? GetId(TRecord record);
    protected abstract TRecord CreateUnknown();
    protected abstract void NotifyStateChange();

    /// <summary>For each type of event the class of its data and the method that handles it. Other types are unknown.</summary>
    protected abstract IReadOnlyDictionary<TEventType, (Type Record, Action<TRecord, EventDto> Handle)> Handlers { get; }

    /// <summary>
    /// Stores typeof(T) beside the handler so that HandleEvent deserializes to that very class,
    /// which is what makes the cast to T hold. A handler registered with the wrong T would get a
    /// record filled from the wrong fields.
    /// </summary>
    protected static (Type, Action<TRecord, EventDto>) On<T>(Action<T, EventDto> handle) where T : TRecord => (typeof(T), (record, envelope) => handle((T)record, envelope));

    /// <summary>Makes a handler that ignores events of the player himself.</summary>
    protected (Type, Action<TRecord, EventDto>) OnOthers<T>(Action<T, EventDto> handle) where T : TRecord => On<T>((record, envelope) =>
    {
        if (!IsCurrentUser(envelope)) handle(record, envelope);
    });

    /// <summary>
    /// An envelope without a user id counts as somebody else's, so OnOthers still handles it. The
    /// pattern also keeps a missing sender from matching a missing login id.
    /// </summary>
    protected bool IsCurrentUser(EventDto envelope) => envelope.sourceUser?.userId is { } userId && userId == LoginUserId;
    protected string? LoginUserId => _services.PlayerServer.GetLoginUserId();

    /// <summary>
    /// Saves first, so that listeners are told only after Save has been called.
    /// </summary>
    protected void SaveAndNotify()
    {
        _services.Save.Save(UserProgressionSaveType.All);
        NotifyStateChange();
    }

    /// <summary>Listens to the channel of the present war, even before the war begins.</summary>
    public void UpdateChannel()
    {
        if (VisibleId is { } id)
        {
            // Passes the stored number along with the id; with nothing stored yet it passes 0.
            _channelEventController.UpdateChannel(id, Sequence ?? 0, updateChannel: true);
            return;
        }
        // Reached only without a visible id. An open channel is dropped here, so that events of a
        // war that is gone don't keep arriving.
        if (_channelEventController.HasActiveChannel())
        {
            Log($"Disconnecting {Phase} channel", LogLevel.Info);
            _channelEventController.Disconnect();
        }
        Log($"No {Phase} Id found, not connecting to channel.", LogLevel.Info);
    }

    /// <summary>
    /// Checks, parses and dispatches one event. Old events return before anything is touched, so
    /// they change neither the state nor Sequence.
    /// </summary>
    public void HandleEvent(TEventType eventType, EventDto channelEvent, bool isNewEvent)
    {
        if (!isNewEvent) return;
        // An event without content, which only raises the channel's number.
        if (channelEvent.type == GuildWarsEventControllerFactory.NothingToTell)
        {
            // There is no record here and so no id to compare; the number alone is noted.
            Sequence = channelEvent.seq;
            return;
        }
        try
        {
            bool isKnown = Handlers.TryGetValue(eventType, out var handler);
            // Missing content is read as "{}", which gives a record of the registered class with
            // default values and a null id. Only a type without a handler, or content that is a
            // JSON null, leads to CreateUnknown.
            TRecord record = isKnown ? (TRecord?)JsonConvert.DeserializeObject(channelEvent.content ?? "{}", handler.Record) ?? CreateUnknown() : CreateUnknown();
            // The var pattern matches null too, so it serves only to name the id. A mismatch
            // returns before Sequence is set: with war "a" active, an event of war "b" with number
            // 12 leaves the stored number as it was.
            if (GetId(record) is var id && id != ActiveId)
            {
                Log($"Got channel event for a {(_isPreparation ? "guild war prep phase" : "guild war")} that is not currently active: {id}!={ActiveId}", LogLevel.Warning);
                return;
            }
            // The number is noted before the event is handled: one that fails would only fail again.
            Sequence = channelEvent.seq;
            // If event 8 throws here, Sequence is already 8, the error is logged below, and event
            // 9 is handled as usual. Changes that the handler made before it threw are not undone.
            if (isKnown) handler.Handle(record, channelEvent);
            else Log($"Unknown {(_isPreparation ? "guild war preparation" : "guild war")} channel event: {channelEvent.type}", LogLevel.Warning);
        }
        // A bad event must not keep later ones from being handled.
        catch (Exception exception)
        {
            Log($"Exception when handling channel event message for {(_isPreparation ? "guild wars prep" : "guild wars")}: {eventType}{exception.Message}", LogLevel.Error);
        }
    }

    private void Log(string message, LogLevel level) => _services.Logger.Log(message, LogTopic.GuildWars, level);
}

/// <summary>The channel on which both guilds are told of attacks.</summary>
public sealed class GuildWarPhaseChannelProgression : AGuildWarChannelProgression<GuildWarsEventType, GuildWarChannelEventDto>
{
    private readonly IGuildWarPhaseProgression _war;

    public GuildWarPhaseChannelProgression(
        IChannelManager channelManager, MetaServices services, IGuildWarPhaseProgression guildWarPhaseProgression, ILiveEventsProgression liveEventsProgression)
        : base(handler => GuildWarsEventControllerFactory.Create(channelManager, handler, services.Logger, services.Account.SyncGameState), services, liveEventsProgression, isPreparation: false)
    {
        _war = guildWarPhaseProgression;
        // On is used where the player's own event still brings something to apply, such as
        // revealed zones or a score; OnOthers drops own events entirely. GuildWarMemberLeft has no
        // entry, so it counts as unknown.
        Handlers = new Dictionary<GuildWarsEventType, (Type, Action<GuildWarChannelEventDto, EventDto>)>
        {
            [GuildWarsEventType.GuildWarLocationLoaded] = OnOthers<GuildWarLocationLoadedChannelEventDto>(HandleLoaded),
            [GuildWarsEventType.GuildWarLocationStarted] = OnOthers<GuildWarLocationStartedChannelEventDto>(HandleStarted),
            [GuildWarsEventType.GuildWarLocationCompleted] = On<GuildWarLocationCompletedChannelEventDto>(HandleCompleted),
            [GuildWarsEventType.GuildWarLocationAbandoned] = OnOthers<GuildWarLocationAbandonedChannelEventDto>(HandleAbandoned),
            [GuildWarsEventType.GuildWarWipeout] = OnOthers<GuildWarWipeoutChannelEventDto>(HandleWipeout),
            [GuildWarsEventType.GuildWarCheatZonesRevealed] = On<GuildWarCheatZonesRevealedChannelEventDto>(HandleRevealed),
            [GuildWarsEventType.GuildWarCheatLineupsDefeated] = On<GuildWarCheatLineupsDefeatedChannelEventDto>(HandleCheatDefeated),
        };
    }

    protected override string? VisibleId => _war.GetGuildWarIdEvenIfItHasntStartedYet();
    protected override string? ActiveId => _war.GetGuildWarId();
    protected override long? Sequence { get => _war.GetLastGuildWarChannelSequence(); set => _war.SetLastGuildWarChannelSequence(value ?? 0); }
    protected override GuildWarChannelEventDto CreateUnknown() => new UnknownGuildWarChannelEventDto();
    protected override string? GetId(GuildWarChannelEventDto record) => record.guildWarId;
    protected override void NotifyStateChange() => _war.NotifyStateChange();
    protected override IReadOnlyDictionary<GuildWarsEventType, (Type Record, Action<GuildWarChannelEventDto, EventDto> Handle)> Handlers { get; }

    /// <summary>
    /// Throws instead of guessing a place. The exception ends in HandleEvent, which logs it, so a
    /// handler should call this before it changes anything that depends on the slot.
    /// </summary>
    private static GuildWarSlotIdentifierDto Slot(GuildWarSlotIdentifierDto? slot) => slot ?? throw new InvalidDataException("there is no slotIdentifier");
    /// <summary>
    /// Gives null when the zone isn't found, has no type or has no config. Callers then leave out
    /// the activity log entry but still apply the other changes.
    /// </summary>
    private string? GetVisualId(string? warZoneId) => _war.GetWarZone(warZoneId)?.warZoneType is { } type ? _war.GetWarZoneConfig(type)?.visualId : null;

    /// <summary>
    /// Marks the slot as under attack by the sender. The slot is checked first, so an event without
    /// one changes nothing.
    /// </summary>
    private void HandleLoaded(GuildWarLocationLoadedChannelEventDto loaded, EventDto envelope)
    {
        GuildWarSlotIdentifierDto slot = Slot(loaded.slotIdentifier);
        _war.CreateActiveEncounter(
            slot.warZoneId, slot.partIndex, slot.slotIndex, loaded.battleId, envelope.sourceUser?.userId, loaded.activeEncounterCreatedOn);
        _war.SetTotalTeamAttemptsLeft(envelope.sourceUser?.userId, loaded.totalTeamAttemptsLeft);
        SaveAndNotify();
    }

    private void HandleStarted(GuildWarLocationStartedChannelEventDto started, EventDto envelope)
    {
        GuildWarSlotIdentifierDto slot = Slot(started.slotIdentifier);
        // Sets the number that the event states instead of adding one, so handling the same event
        // twice would pass the same value.
        _war.SetAttemptNumberOnWarZoneSlot(slot.warZoneId, slot.partIndex, slot.slotIndex, started.attemptsForLocation);
        SaveAndNotify();
    }

    /// <summary>
    /// Applies the end of a battle. Revealed zones are taken over for everyone, while the
    /// encounter, health, score and log follow only for other players' battles.
    /// </summary>
    private void HandleCompleted(GuildWarLocationCompletedChannelEventDto completed, EventDto envelope)
    {
        bool isAnyRevealed = _war.RevealZones(completed.revealedZones);
        if (IsCurrentUser(envelope))
        {
            // For the player's own battle the zones are the only news, so without a newly revealed
            // one there is nothing to save.
            if (isAnyRevealed) SaveAndNotify();
            return;
        }
        GuildWarSlotIdentifierDto slot = Slot(completed.slotIdentifier);
        string? userId = envelope.sourceUser?.userId, visualId = GetVisualId(slot.warZoneId);
        _war.ClearActiveEncounter(slot.warZoneId, slot.partIndex, slot.slotIndex, completed.battleId, userId);
        // The result steers the two steps below. When it is null, neither the debuff nor the entry
        // for a destroyed zone follows.
        GuildWarDefenceResult? result = _war.UpdateEnemyHealth(completed.enemyHealth, slot.warZoneId, slot.partIndex, slot.slotIndex, userId);
        // Applies only to an attack that was fought and felled nothing. With participatedBattle
        // true and HasAnythingFallen false the debuff is applied; if something fell, or
        // participatedBattle is false, it is not.
        if (completed.participatedBattle && result is { HasAnythingFallen: false })
        {
            _war.ReduceHpUsingAttemptDebuffAndIncreaseCounter(slot.warZoneId, slot.partIndex, slot.slotIndex, onlyApplyMaxHealth: true);
        }
        _war.SetScoreForUsersTeam(userId, completed.currentScore);
        if (visualId != null)
        {
            _war.AddBattleFinishedActivityLogLocally(
                envelope.CreateActivityLogEntryDto<BattleFinishedGuildWarActivityLogEntryDto>(), completed.enemyHealth, visualId, abandoned: false);
            // Comes after the battle's own entry, so the log gets the battle first and the fallen
            // zone second.
            if (result?.IsZoneDefeated == true)
            {
                _war.AddZoneDestroyedActivityLogLocally(envelope.CreateActivityLogEntryDto<ZoneDestroyedGuildWarActivityLogEntryDto>(), visualId);
            }
        }
        SaveAndNotify();
    }

    /// <summary>
    /// Frees the slot of the given battle and logs it with abandoned set and no health list. Unlike
    /// HandleCompleted it passes on no health or score.
    /// </summary>
    private void HandleAbandoned(GuildWarLocationAbandonedChannelEventDto abandoned, EventDto envelope)
    {
        GuildWarSlotIdentifierDto slot = Slot(abandoned.slotIdentifier);
        _war.ClearActiveEncounter(slot.warZoneId, slot.partIndex, slot.slotIndex, abandoned.battleId, envelope.sourceUser?.userId);
        if (GetVisualId(slot.warZoneId) is { } visualId)
        {
            _war.AddBattleFinishedActivityLogLocally(
                envelope.CreateActivityLogEntryDto<BattleFinishedGuildWarActivityLogEntryDto>(), null, visualId, abandoned: true);
        }
        NotifyStateChange();
    }

    /// <summary>Handles the fall of a whole front line, which has been set up again.</summary>
    private void HandleWipeout(GuildWarWipeoutChannelEventDto wipeout, EventDto envelope)
    {
        _war.AddWipeOutActivityLogLocally(envelope.CreateActivityLogEntryDto<WipeoutGuildWarActivityLogEntryDto>());
        SaveAndNotify();
    }

    private void HandleRevealed(GuildWarCheatZonesRevealedChannelEventDto revealed, EventDto envelope)
    {
        // Saves only when RevealZones reports a change, so an event about zones already revealed
        // causes no save.
        if (_war.RevealZones(revealed.revealedZones)) SaveAndNotify();
    }

    private void HandleCheatDefeated(GuildWarCheatLineupsDefeatedChannelEventDto defeated, EventDto envelope)
    {
        _war.RevealZones(defeated.revealedZones);
        _war.SetScoreForUsersTeam(envelope.sourceUser?.userId, defeated.currentScore);
        // Zones and score are applied for the sender too, but the line-ups only for others. The
        // save that follows runs in either case.
        if (!IsCurrentUser(envelope)) _war.Cheat_SetLineupsDefeatedLocally(defeated.warZoneId, defeated.partIndex, defeated.slotIndices ?? []);
        SaveAndNotify();
    }
}

/// <summary>The channel on which a guild prepares its defence.</summary>
public sealed class GuildWarsPreparationChannelProgression : AGuildWarChannelProgression<GuildWarsPreparationEventType, GuildWarPreparationChannelEventDto>
{
    private readonly IGuildWarPreparationPhaseProgression _preparation;

    public GuildWarsPreparationChannelProgression(
        IChannelManager channelManager, MetaServices services, IGuildWarPreparationPhaseProgression guildWarPreparationPhaseProgression,
        ILiveEventsProgression liveEventsProgression)
        : base(handler => GuildWarsPreparationEventControllerFactory.Create(channelManager, handler, services.Logger, services.Account.SyncGameState), services, liveEventsProgression, isPreparation: true)
    {
        _preparation = guildWarPreparationPhaseProgression;
        // Subscribed here and not in the base class, since only this phase's progression has the
        // event. UpdateChannel then passes on the number as it stands at that moment.
        _preparation.OnChannelSequenceUpdated += UpdateChannel;
        // Entries made with OnOthersSaved skip the player's own events and save by themselves. The
        // two made with On, for a moved member and an updated battlefield, run whoever sent the
        // event.
        Handlers = new Dictionary<GuildWarsPreparationEventType, (Type, Action<GuildWarPreparationChannelEventDto, EventDto>)>
        {
            [GuildWarsPreparationEventType.GuildWarPreparationWarZonesSwapped] = OnOthersSaved<GuildWarPreparationWarZonesSwappedChannelEventDto>(
                (swapped, _) => _preparation.SwapWarZonesLocally(swapped.warZoneId1, swapped.warZoneId2)),
            [GuildWarsPreparationEventType.GuildWarPreparationDefensiveLineupsSet] = OnOthersSaved<GuildWarPreparationDefensiveLineupsSetChannelEventDto>(
                (set, envelope) => _preparation.SetDefensiveLineupsLocally(envelope.sourceUser?.userId, set.lineups, set.machineOfWarLineups)),
            [GuildWarsPreparationEventType.GuildWarPreparationWarZoneOccupied] = OnOthersSaved<GuildWarPreparationWarZoneOccupiedChannelEventDto>((occupied, envelope) =>
            {
                _preparation.ClaimWarZoneLocally(
                    occupied.warZoneId, occupied.partIndex, envelope.sourceUser?.userId, occupied.lineups, occupied.machineOfWarlineups);
                _preparation.AddPlayerClaimedZoneActivityLogLocally(
                    envelope.CreateActivityLogEntryDto<PlayerClaimedZoneGuildWarActivityLogEntryDto>(), occupied.warZoneId);
            }),
            [GuildWarsPreparationEventType.GuildWarPreparationWarZoneLeft] = OnOthersSaved<GuildWarPreparationWarZoneLeftChannelEventDto>((left, envelope) =>
            {
                _preparation.LeaveWarZoneLocally(envelope.sourceUser?.userId);
                _preparation.AddPlayerLeftZoneActivityLogLocally(envelope.CreateActivityLogEntryDto<PlayerLeftZoneGuildWarActivityLogEntryDto>(), left.warZoneId);
            }),
            [GuildWarsPreparationEventType.GuildWarPreparationMemberMoved] = On<GuildWarPreparationMemberMovedChannelEventDto>(HandleMoved),
            [GuildWarsPreparationEventType.GuildWarMemberJoined] = OnOthersSaved<GuildWarMemberJoinedChannelEventDto>((joined, _) =>
            {
                // An event without a member adds nobody, though OnOthersSaved still saves and
                // notifies afterwards.
                if (joined.member != null) _preparation.PlayerJoined(joined.member);
            }),
            [GuildWarsPreparationEventType.GuildWarMemberLeft] = OnOthersSaved<GuildWarMemberLeftChannelEventDto>(
                (_, envelope) => _preparation.PlayerLeft(envelope.sourceUser?.userId)),
            [GuildWarsPreparationEventType.GuildWarBattlefieldUpdated] = On<GuildWarBattlefieldUpdatedEventDto>(
                (_, envelope) => _preparation.OnBattlefieldUpdated(envelope.CreateActivityLogEntryDto<BattlefieldSelectedGuildWarActivityLogEntryDto>())),
        };
    }

    protected override string? VisibleId => _preparation.GetGuildWarPrepIdEvenIfItHasntStartedYet();
    protected override string? ActiveId => _preparation.GetGuildWarPrepId();
    protected override long? Sequence { get => _preparation.GetLastGuildWarPrepChannelSequence(); set => _preparation.SetLastGuildWarPrepChannelSequence(value ?? 0); }
    protected override GuildWarPreparationChannelEventDto CreateUnknown() => new UnknownGuildWarPreparationChannelEventDto();
    protected override string? GetId(GuildWarPreparationChannelEventDto record) => record.guildWarPrepId;
    protected override void NotifyStateChange() => _preparation.NotifyStateChange();
    protected override IReadOnlyDictionary<GuildWarsPreparationEventType, (Type Record, Action<GuildWarPreparationChannelEventDto, EventDto> Handle)> Handlers { get; }

    /// <summary>
    /// Adds the save to OnOthers, so the short handlers above needn't call it. If the handler
    /// throws, SaveAndNotify is skipped and HandleEvent logs the error.
    /// </summary>
    private (Type, Action<GuildWarPreparationChannelEventDto, EventDto>) OnOthersSaved<T>(Action<T, EventDto> handle) where T : GuildWarPreparationChannelEventDto =>
        OnOthers<T>((record, envelope) =>
        {
            handle(record, envelope);
            SaveAndNotify();
        });

    /// <summary>Handles a member who was moved. If that is the player, he is told, whoever did it.</summary>
    private void HandleMoved(GuildWarPreparationMemberMovedChannelEventDto moved, EventDto envelope)
    {
        // A missing part is replaced by an empty one, with no occupant and no slots, so the call
        // gets no null part. The two returned ids belong to the first and second place and may be
        // null.
        var (userId1, userId2) = _preparation.SwapPlayersLocally(
            moved.warZoneId1, moved.partIndex1, moved.part1 ?? new(), moved.warZoneId2, moved.partIndex2, moved.part2 ?? new());
        foreach (var (userId, warZoneId) in new[] { (userId1, moved.warZoneId1), (userId2, moved.warZoneId2) })
        {
            // The null check matters when nobody is logged in: an empty place would otherwise
            // equal the missing login id and get a log entry. If only userId2 is the player, one
            // entry is added, with warZoneId2.
            if (userId == null || userId != LoginUserId) continue;
            _preparation.AddPlayerMovedActivityLogLocally(envelope.CreateActivityLogEntryDto<PlayerMovedGuildWarActivityLogEntryDto>(), userId, warZoneId);
        }
        SaveAndNotify();
    }
}
