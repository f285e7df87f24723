/*
 * Swaps a drone's attack for its parent's until the drone has struck. One effect adds the parent's
 * current stats as modifications, the other subtracts the drone's own initial attack. With both
 * applied, a drone with 30 attack and a parent with 100 ends at 30 - 30 + 100 = 100. Each effect
 * removes itself when its owner is the caster of an AttackDamageAttack event.
 */
namespace KalnBattle;

/// <summary>Gives a drone the stats of the unit that spawned it for its first attack.</summary>
public sealed class RK36SniperDroneSquad_InitialDmgEffect : BaseEffect
{
    private static readonly StatType[] _stats = [StatType.Attack, StatType.CriticalChance, StatType.CriticalDamage, StatType.ExtraHits];

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        // Without a parent nothing is changed. In an update this leaves the drone with no bonus,
        // since the revert has already run.
        if (owner.GetParentUnit(State) is not { } parent) return;
        foreach (var stat in _stats) ApplyStat(stat, parent, target, effect);
    }

    /// <summary>The old modification is removed first, because a second one would be added to it.</summary>
    protected override void UpdateInternal(IEntity owner, IEntity target, IEntity effect)
    {
        RevertInternal(owner, target, effect);
        ApplyInternal(owner, target, effect);
    }

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect)
    {
        foreach (var stat in _stats) ResetStat(stat, target, effect);
    }

    /// <summary>
    /// The parent's current value is read at this moment, so a later change to the parent reaches
    /// the drone through an update.
    /// </summary>
    private void ApplyStat(StatType stat, IEntity parent, IEntity target, IEntity effect) => ChangeStat(
        target, effect, new(stat, StatPart.Modification), parent.GetStat(stat, StatPart.Current), selectionType: UnitSelectionType.OnlyAliveAndTargetable);

    private void ResetStat(StatType stat, IEntity target, IEntity effect) => ChangeStat(target, effect, new(stat, StatPart.ResetModification), 0);

    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.AttackDamageAttack) & DSL.OwnerIsCaster;

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        GetRemoveEffectBehaviour(effect);
}

/// <summary>Removes the drone's own attack damage until its first attack is over.</summary>
public sealed class RK36SniperDroneSquad_ResetInitialDmgEffect : BaseEffect
{
    /// <summary>
    /// Reads the initial attack, not the current one, so that the parent's attack added by the
    /// other effect is not subtracted along with it.
    /// </summary>
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        Change(target, effect, StatPart.Modification, -owner.GetStat(StatType.Attack, StatPart.Initial));

    protected override void UpdateInternal(IEntity owner, IEntity target, IEntity effect)
    {
        // Without the revert, an initial attack of 30 would be subtracted twice, giving -60.
        RevertInternal(owner, target, effect);
        ApplyInternal(owner, target, effect);
    }

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => Change(target, effect, StatPart.ResetModification, 0);

    private void Change(IEntity target, IEntity effect, StatPart part, int amount) =>
        ChangeStat(target, effect, new(StatType.Attack, part), amount, selectionType: UnitSelectionType.OnlyAliveAndTargetable);

    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.AttackDamageAttack) & DSL.OwnerIsCaster;

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        GetRemoveEffectBehaviour(effect);
}
