namespace KalnBattle;

/// <summary>After its move, the owner drops a bomb on an enemy next to its start or its target.</summary>
public sealed class BombsAwayAbility : AfterOwnMoveAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var enemies = DSL.AdjacentEnemies(DSL.Caster, DSL.CasterTile, unique: true) + DSL.AdjacentEnemies(DSL.Caster, DSL.TargetTiles, unique: true);
        return DSL.AttackWithAbilityDamage(DSL.Caster, DSL.PickRandomly(enemies, 1), MinMaxDamage(abilityState), AbilityType, DamageType.Physical);
    }
}
