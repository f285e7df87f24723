namespace KalnBattle;

/// <summary>Strikes all enemies in range, with more damage in darkness, and removes summoned ones from the board for a while.</summary>
public sealed class NightrippleAbility() : AActiveAbility(TargetingOptions.SelfCastIfEnemyInConfigRangeOptions, AbilityAttackType.Others)
{
    public TargetsSelector EnemiesInRange() => DSL.SurroundingEnemies(DSL.Caster, DSL.CasterTile, Constant(Const.range), unique: true);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // All targets are chosen before any damage is dealt.
        var enemies = DSL.Get(EnemiesInRange().SelectUniqueUnits(entities));
        var dark = Choose(DSL.EntitiesOnTilesWithEffect(enemies, EffectType.Darkness));
        var lit = Choose(DSL.EntitiesOnTilesWithoutEffect(enemies, EffectType.Darkness));
        var summons = Choose(DSL.UnitsWithTrait(enemies, UnitTrait.Summon));
        var damage = MinMaxDamage(abilityState);
        Execute(DSL.AttackWithAbilityDamage(DSL.Caster, lit, damage, AbilityType, DamageType.Magical), entities);
        Execute(
            DSL.AttackWithAbilityDamage(DSL.Caster, dark, DSL.Sum(damage, Variable(Var.extraDmg, abilityState)), AbilityType, DamageType.Magical), entities);
        Execute(DSL.AddEffect(EffectType.Incapacitated, AbilityStateReference, summons, 2), entities);

        TargetsSelector Choose(TargetsSelector units) => DSL.Get([.. units.Select(entities)]);
    }
}
