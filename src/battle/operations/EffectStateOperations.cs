using KalnCore;

namespace KalnBattle;

/// <summary>Switches an effect on, whatever it would say itself.</summary>
public sealed class ActivateEffectOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity effect) => Processor.RefreshEffects(
        new RefreshEffectOptions(RefreshEffectType.ForceActivate, RefreshEffectTrigger.Forced, effect.Id));
}

/// <summary>Switches an effect off, whatever it would say itself.</summary>
public sealed class DeactivateEffectOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity effect) => Processor.RefreshEffects(
        new RefreshEffectOptions(RefreshEffectType.ForceDeactivate, RefreshEffectTrigger.Forced, effect.Id));
}

/// <summary>Lengthens or shortens an effect. One without turns left goes with the refresh that follows.</summary>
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
        component.RemainingTurns = Math.Max(0, component.RemainingTurns + amount);
        Events.StartGroup(GroupType.Effect_Refresh, effect.Id, component.EffectType.ToString(), null);
        Events.Action(StepType.UpdateEffectTurns, component.OwnerId, new() { { TagKey.Effect_RemainingTurns, component.RemainingTurns } });
        Events.FinishGroup();
        RefreshEffects(RefreshEffectTrigger.EffectsChanged);
    }
}

/// <summary>Changes the level of an effect, for the types that have one. The effect is not applied anew.</summary>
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
        var previous = component.Level;
        component.Level = getLevel(previous);
        foreach (var targetId in component.TargetIds)
        {
            Events.StartGroup(GroupType.Effect_Refresh, effect.Id, component.EffectType.ToString(), null);
            Events.Action(
                StepType.UpdateEffectLevel, targetId, new() { { TagKey.Effect_PreviousLevel, previous }, { TagKey.Effect_CurrentLevel, component.Level } });
            Events.FinishGroup();
        }
    }
}

public sealed class IncreaseEffectLevelOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : ChangeEffectLevelOperation(services, state, processor, "increase")
{
    /// <param name="max">Holds only for levels that have not passed it yet.</param>
    public void Execute(IEntity effect, int amount, int? max) =>
        Change(effect, level => level <= max && level + amount > max ? max.Value : level + amount);
}

public sealed class DecreaseEffectLevelOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : ChangeEffectLevelOperation(services, state, processor, "decrease")
{
    public void Execute(IEntity effect, int amount) => Change(effect, level => Math.Max(level - amount, 0));
}

public sealed class SetEffectLevelOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : ChangeEffectLevelOperation(services, state, processor, "set")
{
    public void Execute(IEntity effect, int amount) => Change(effect, _ => amount);
}
