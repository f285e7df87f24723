namespace KalnBattle;

/// <summary>May bring a unit that is about to die back to life, until it has done so once in a turn.</summary>
public abstract class ReviveEffect(TurnsEnabled turnsEnabled, AbilityOrEffect? sourceAbility = null)
    : PlayerTurnEffect(turnsEnabled, ActivationFrequency.OncePerTurn, sourceAbility)
{
    protected virtual bool ReviveOnOverkill => false;
    protected virtual HealType HealType => HealType.NonMechanical;

    /// <summary>Which dying units, the target here, it cares for.</summary>
    protected abstract AbilityTrigger CreateTargetFilter();

    /// <summary>In percent.</summary>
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
