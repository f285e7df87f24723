namespace KalnBattle;

/// <summary>Base of effects with a chance to revive a dying unit, once in a turn.</summary>
public abstract class ReviveEffect(TurnsEnabled turnsEnabled, AbilityOrEffect? sourceAbility = null)
    : PlayerTurnEffect(turnsEnabled, ActivationFrequency.OncePerTurn, sourceAbility)
{
    protected virtual bool ReviveOnOverkill => false;
    protected virtual HealType HealType => HealType.NonMechanical;

    /// <summary>Which dying units can be revived. The dying unit is the target in this condition.</summary>
    protected abstract AbilityTrigger CreateTargetFilter();

    /// <summary>The chance of a revival, in percent.</summary>
    protected abstract int GetReviveChance();

    protected abstract int GetReviveHP(AbilityState abilityState);

    protected override AbilityTrigger ReactsWhen =>
        DSL.OnPreDeath(ReviveOnOverkill, triggerOnSteppable: false) & DSL.OwnerIsAlive() & DSL.CanBeRevived(DSL.Target, HealType) & CreateTargetFilter();

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities)
    {
        var health = DSL.Min(DSL.Direct(GetReviveHP(abilityState)), DSL.StatAmount(DSL.Target, StatType.Health, StatPart.Initial, selectionType: UnitSelectionType.Any));
        return DSL.Maybe(
            _ => DSL.Revive(DSL.Owner, DSL.Target, health, HealType.NonMechanical, EffectType) & DSL.DeactivateEffect(effect), DSL.Target, GetReviveChance());
    }
}
