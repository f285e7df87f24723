namespace KalnBattle;

/// <summary>Strikes and pushes the target, and moves the caster to its place.</summary>
public sealed class ThunderousAssaultAbility() : AActiveAbility(
    new(TargetingOptions.BremMeleeAttackOptions, TargetingRule.CasterCanMove), AbilityAttackType.DirectTargetAttack)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var place = DSL.Get([.. entities.Target.GetTiles(State)]);
        var struck = DSL.Units(place, unique: true, UnitSelectionType.OnlyTargetable);
        ExecuteAtomic(
            Strike(struck, MinMaxDamage(abilityState))
            & DSL.AddEffect(EffectType.Stunned, AbilityStateReference, DSL.Target, DSL.TurnsFromRounds(1))
            & DSL.PushUnit(DSL.Caster, struck)
            & DSL.KillDeadUnits(DSL.Caster, DSL.Target, KillUnitBehaviourOptions.ForClearDeadUnitsBlockReviveOverkill())
            // The place of a bigger unit has more tiles than the caster needs, so only some are used.
            & DSL.MoveUnit(DSL.Caster, DSL.TilesForUnitAtTile(DSL.Caster, DSL.CanAddUnit(place))),
            entities, GroupType.ThunderousAssault_AtomicGroup);
    }
}
