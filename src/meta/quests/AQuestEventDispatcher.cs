/*
 * Turns each quest event into a call of the same event on other handlers. The base class packs the
 * event and its arguments into a delegate and passes it to Dispatch, where a subclass chooses the
 * receivers. QuestEventHandlerMultiProxy sends it to a list that is filled with Add, and as it is
 * a handler itself, it can stand wherever a single handler is expected.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>Passes each event on to other handlers.</summary>
public abstract class AQuestEventDispatcher : IQuestEventHandler
{
    /// <summary>
    /// An implementation calls tell once for each receiver, or not at all to drop the event. The
    /// delegate holds the arguments, so all receivers see the same objects.
    /// </summary>
    protected abstract void Dispatch(Action<IQuestEventHandler> tell);

    /// <summary>
    /// An override that leaves out the base call stops the event from being passed on. The optional
    /// arguments are forwarded explicitly, as otherwise the receivers would get the defaults
    /// instead of the caller's values.
    /// </summary>
    public virtual void BattleEnded(
        GameMode gameMode, BattleOutcome outcome, bool wasLightningVictory, IBattleStatisticQuery battleStatisticQuery, int? trackIndex = null,
        WavesBattleState? wavesBattleState = null) =>
        Dispatch(handler => handler.BattleEnded(gameMode, outcome, wasLightningVictory, battleStatisticQuery, trackIndex, wavesBattleState));
    /// <summary>
    /// The enemies are forwarded as they come, without being put in a list. A lazy sequence is
    /// therefore evaluated again by each handler that walks through it.
    /// </summary>
    public virtual void LocationRaided(GameMode gameMode, int locationIndex, IEnumerable<string> enemies, bool isLightningRaid) =>
        Dispatch(handler => handler.LocationRaided(gameMode, locationIndex, enemies, isLightningRaid));
    public virtual void AppliedAnUpgrade() => Dispatch(handler => handler.AppliedAnUpgrade());
    public virtual void UpgradedAnAbility() => Dispatch(handler => handler.UpgradedAnAbility());
    public virtual void ChestOpened() => Dispatch(handler => handler.ChestOpened());
    public virtual void ItemUpgraded() => Dispatch(handler => handler.ItemUpgraded());
    public virtual void ItemDusted(int amountOfDustReceived) => Dispatch(handler => handler.ItemDusted(amountOfDustReceived));
    public virtual void ReduceResource(ResourceCategory category, string resourceId, int amount) =>
        Dispatch(handler => handler.ReduceResource(category, resourceId, amount));
    public virtual void RewardApplied(Reward reward, int amount) => Dispatch(handler => handler.RewardApplied(reward, amount));
    public virtual void HeroUnlocked(string unitId) => Dispatch(handler => handler.HeroUnlocked(unitId));
    public virtual void HeroProgressionIndexChanged() => Dispatch(handler => handler.HeroProgressionIndexChanged());
    public virtual void HeroRankChanged() => Dispatch(handler => handler.HeroRankChanged());
    public virtual void HeroXpLevelChanged() => Dispatch(handler => handler.HeroXpLevelChanged());
    public virtual void GuildBombUsed() => Dispatch(handler => handler.GuildBombUsed());
    public virtual void GuildDonatedToGiftRequest(int resourceGained) => Dispatch(handler => handler.GuildDonatedToGiftRequest(resourceGained));
    public virtual void QuestClaimed(QuestOwnerType ownerType, bool isBattlePass) => Dispatch(handler => handler.QuestClaimed(ownerType, isBattlePass));
    public virtual void UseRequisitionOrders(int amount) => Dispatch(handler => handler.UseRequisitionOrders(amount));
    public virtual void JoinedGuild() => Dispatch(handler => handler.JoinedGuild());
    public virtual void ClaimedPowerLevelChanged(Level newPowerLevel) => Dispatch(handler => handler.ClaimedPowerLevelChanged(newPowerLevel));
    public virtual void ClaimedLoginBonus() => Dispatch(handler => handler.ClaimedLoginBonus());
    public virtual void StaminaUsed(int amount, IAbstractStaminaProgression progression) => Dispatch(handler => handler.StaminaUsed(amount, progression));
}

/// <summary>Passes each event on to all of its handlers, in the order in which they were added.</summary>
public class QuestEventHandlerMultiProxy : AQuestEventDispatcher
{
    /// <summary>
    /// The proxy must not be added to its own list, directly or through another proxy, or an event
    /// would go round without end.
    /// </summary>
    private readonly List<IQuestEventHandler> _handlers = [];

    public void Add(IQuestEventHandler handler)
    {
        // A handler that was in the list twice would count each event twice, so a repeated call
        // changes nothing.
        if (!_handlers.Contains(handler)) _handlers.Add(handler);
    }

    public void RemoveAll() => _handlers.Clear();

    /// <summary>The list is copied, as handlers can be added or removed during an event. Such changes count from the next one on.</summary>
    protected override void Dispatch(Action<IQuestEventHandler> tell)
    {
        using DisposableList<IQuestEventHandler> handlers = ListPool<IQuestEventHandler>.GetDisposable(_handlers);
        // An exception in one handler goes up to the sender of the event, and the handlers after
        // it are not told.
        foreach (IQuestEventHandler handler in handlers) tell(handler);
    }
}
