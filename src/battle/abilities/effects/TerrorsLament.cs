/*
 * Lowers the hits and the damage of one kind of attack through two effects of the same triggered
 * ability. Both use the condition IsAttackFromBeside, so a change there moves both; only the loss
 * of hits spares casters with the Immune trait.
 */
namespace KalnBattle;

/// <summary>Weakens melee attacks by enemies next to the owner.</summary>
public sealed class TerrorsLament_HitReductionEffect() : BonusEffect(TriggeredAbilityType.TerrorsLament)
{
    protected override EffectBonus? AttackHits =>
        FewerHits(Constant(Const.hitsReduction), IsAttackFromBeside(DSL) & !DSL.HasTrait(DSL.Caster, UnitTrait.Immune), by: DSL.Effect);

    internal static AbilityTrigger IsAttackFromBeside(DSLFactory dsl) =>
        dsl.IsAdjacent(dsl.Caster, dsl.Owner) & dsl.AreEnemies(dsl.Owner, dsl.Caster) & dsl.IsMeleeAttack();
}

/// <inheritdoc cref="TerrorsLament_HitReductionEffect"/>
public sealed class TerrorsLament_DamageReductionEffect() : BonusEffect(TriggeredAbilityType.TerrorsLament)
{
    protected override EffectBonus? DefenceDamage => Minus(Variable(Var.dmgReduction), TerrorsLament_HitReductionEffect.IsAttackFromBeside(DSL));
}
