/*
 * Changes effects that are already in play: whether they are active, how many turns they have left
 * and which level they have. Forced activation and turn changes hand over to the effect refresh,
 * while level changes only write the component and publish steps. The level operations supply just
 * a function from the old level to the new one; their shared base checks the effect's type, stores
 * the result and reports it. An effect without turns or levels is logged as an error and left
 * unchanged.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Activates an effect, even if its own conditions are not met.</summary>
public sealed class ActivateEffectOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>
    /// The refresh is limited to this effect by its id; without the id it would cover all effects
    /// in play.
    /// </summary>
    public void Execute(IEntity effect) => Processor.RefreshEffects(
        new RefreshEffectOptions(RefreshEffectType.ForceActivate, RefreshEffectTrigger.Forced, effect.Id));
}

/// <summary>Deactivates an effect, even if its own conditions are met.</summary>
public sealed class DeactivateEffectOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity effect) => Processor.RefreshEffects(
        new RefreshEffectOptions(RefreshEffectType.ForceDeactivate, RefreshEffectTrigger.Forced, effect.Id));
}

/// <summary>Lengthens or shortens an effect. An effect without turns left is removed by the refresh that follows.</summary>
public sealed class ChangeEffectTurnsOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity effect, int amount)
    {
        var component = effect.GetComponent<EffectComponent>();
        if (!component.HasTurns)
        {
            LogError("Trying to change Turns of an Effect that doesn't have Turns", StackDict.New("effectType", component.EffectType.ToString()));
            return;
        }
        // Stops at zero: 2 turns left and an amount of -5 give 0, not -3.
        component.RemainingTurns = Math.Max(0, component.RemainingTurns + amount);
        Events.StartGroup(GroupType.Effect_Refresh, effect.Id, component.EffectType.ToString(), null);
        Events.Action(StepType.UpdateEffectTurns, component.OwnerId, new() { { TagKey.Effect_RemainingTurns, component.RemainingTurns } });
        Events.FinishGroup();
        // Runs after the group is closed, so the new number of turns is published before any
        // consequence of the refresh.
        RefreshEffects(RefreshEffectTrigger.EffectsChanged);
    }
}

/// <summary>Changes the level of an effect whose type has levels. The effect is not applied again.</summary>
public abstract class ChangeEffectLevelOperation(IEntityServices services, IMatchState state, IOperationProcessor processor, string verb)
    : AOperation(services, state, processor)
{
    protected void Change(IEntity effect, Func<int, int> getLevel)
    {
        var component = effect.GetComponent<EffectComponent>();
        if (!StaticBattleRules.Effect.HasLevel(component.EffectType))
        {
            LogError($"Trying to {verb} Level of an Effect that doesn't have Level", StackDict.New("effectType", component.EffectType.ToString()));
            return;
        }
        // Kept before the write because each published step carries both the old and the new
        // level.
        var previous = component.Level;
        component.Level = getLevel(previous);
        // Each target gets its own group and step. With no targets the level still changes, but
        // nothing is published.
        foreach (var targetId in component.TargetIds)
        {
            Events.StartGroup(GroupType.Effect_Refresh, effect.Id, component.EffectType.ToString(), null);
            Events.Action(
                StepType.UpdateEffectLevel, targetId, new() { { TagKey.Effect_PreviousLevel, previous }, { TagKey.Effect_CurrentLevel, component.Level } });
            Events.FinishGroup();
        }
    }
}

/// <summary>
/// Level 3 raised by 4 with a maximum of 5 becomes 5. With a null maximum the comparisons are
/// false, so the result is 7.
/// </summary>
public sealed class IncreaseEffectLevelOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : ChangeEffectLevelOperation(services, state, processor, "increase")
{
    /// <param name="max">The highest level that the change can reach. It does not lower levels that are above it already.</param>
    public void Execute(IEntity effect, int amount, int? max) =>
        Change(effect, level => level <= max && level + amount > max ? max.Value : level + amount);
}

/// <summary>
/// Level 2 lowered by 5 becomes 0. The effect is not removed here at level 0.
/// </summary>
public sealed class DecreaseEffectLevelOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : ChangeEffectLevelOperation(services, state, processor, "decrease")
{
    public void Execute(IEntity effect, int amount) => Change(effect, level => Math.Max(level - amount, 0));
}

/// <summary>
/// Ignores the previous level: the amount is the new level itself, not a difference.
/// </summary>
public sealed class SetEffectLevelOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : ChangeEffectLevelOperation(services, state, processor, "set")
{
    public void Execute(IEntity effect, int amount) => Change(effect, _ => amount);
}
