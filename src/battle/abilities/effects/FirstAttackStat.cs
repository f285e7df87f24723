/*
 * Applies stat changes that a subclass calculates and ends them once the owner deals attack
 * damage. Applying and updating both go through ApplyInternal, the reaction to AttackDamageAttack
 * removes the effect, and RevertInternal resets the modification of the same stats.
 */
namespace KalnBattle;

/// <summary>Base of effects that change stats until the owner has dealt damage with an attack.</summary>
public abstract class FirstAttackStatEffect(params StatType[] stats) : BaseEffect
{
    /// <summary>
    /// Called once per stat on every apply and update, so the result may follow the owner's current
    /// state. It receives the owner, while the change goes to the target.
    /// </summary>
    protected abstract int GetModification(IEntity owner, StatType stat);

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        foreach (var stat in stats) Change(target, effect, new(stat, StatPart.Modification), GetModification(owner, stat));
    }

    protected override void UpdateInternal(IEntity owner, IEntity target, IEntity effect) => ApplyInternal(owner, target, effect);

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect)
    {
        // The reset walks the same list as the apply, so no changed stat is left out. The amount
        // is 0 because ResetModification takes away instead of adding.
        foreach (var stat in stats) Change(target, effect, new(stat, StatPart.ResetModification), 0);
    }

    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.AttackDamageAttack) & DSL.OwnerIsCaster;

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        GetRemoveEffectBehaviour(effect);

    private void Change(IEntity target, IEntity effect, Stat stat, int amount) =>
        ChangeStat(target, effect, stat, amount, selectionType: UnitSelectionType.OnlyAliveAndTargetable);
}
