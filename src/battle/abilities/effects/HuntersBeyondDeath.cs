/*
 * Sets the owner against thessiks: one effect adds damage to its attacks on them, the other
 * reduces damage that they deal near the unit behind the effect.
 */
namespace KalnBattle;

public sealed class HuntersBeyondDeath_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.HuntersBeyondDeath)
{
    protected override EffectBonus? AttackDamage =>
        Plus(Variable(Var.extraDmg), OwnerAttacks & TargetHas(UnitTrait.Thessik), by: DSL.Owner) with { AbilityOrEffect = null };
}

/// <summary>Thessiks near the owner deal less damage to all units. The reduction applies once for each thessik near the owner.</summary>
public sealed class HuntersBeyondDeathEffect() : BonusEffect(TriggeredAbilityType.HuntersBeyondDeath)
{
    /// <summary>
    /// Used both to select targets and to test the attacker, so a change moves both limits.
    /// </summary>
    private const int Range = 2;

    protected override TargetsSelector Targets => GetThessiks(DSL);

    internal static TargetsSelector GetThessiks(DSLFactory dsl) =>
        dsl.UnitsWithTrait(dsl.SurroundingEnemies(dsl.Owner, dsl.CasterTile, Range, unique: true), UnitTrait.Thessik);

    /// <summary>
    /// The attacker is tested here, not the effect's owner: at distance 2 from the source unit it
    /// still counts, at 3 it doesn't.
    /// </summary>
    protected override EffectBonus? DefenceDamage => Minus(
        Variable(Var.dmgReduction),
        !DSL.AreFriends(DSL.Caster, SourceUnit) & DSL.HasTrait(DSL.Caster, UnitTrait.Thessik) &
            DSL.AmountIsEqualOrGreater(DSL.Direct(Range), DSL.MinDistance(DSL.Caster, SourceUnit)),
        by: DSL.Owner);
}
