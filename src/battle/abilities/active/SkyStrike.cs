
/*
 * Moves the caster to a tile next to the target and then attacks from there. Damage, profile and
 * number of hits come from three public methods, which ExecuteBehaviour combines into one attack.
 */
namespace KalnBattle;

/// <summary>Lands next to the target and hits it with the caster's melee weapon, with extra damage.</summary>
public sealed class SkyStrikeAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsEnemy | TargetingRule.AllowObscuredTarget),
    AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetDamage(AbilityState abilityState) => DSL.Sum(DSL.NormalAttackDamage(DSL.Caster), Variable(Var.extraDmg, abilityState));
    /// <summary>
    /// Hides the inherited method instead of overriding it, so a call through a base-class
    /// reference does not get the melee profile.
    /// </summary>
    public new IDamageProfileSelector GetDamageProfile() => DSL.NormalMeleeAttackDamageProfile(DSL.Caster);
    public IAmountFormula GetNumHits() => DSL.MeleeWeaponHits(DSL.Caster);

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        GetInvalidChargeReason(caster, casterTiles, targetTiles);

    /// <summary>
    /// Only tiles that can take a unit qualify as landing place, and the one with the best tile
    /// utility for the caster wins.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        MoveThenStrike(
            DSL.First(DSL.SortTilesByUtility(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Target)), DSL.Caster, UtilityType.Tile), 1),
            DSL.AttackWithAttackDamage(
                DSL.Caster, DSL.Target, GetDamage(abilityState), GetDamageProfile(), GetNumHits(), AbilityType, new() { UseDamageSpread = true })),
        entities);
}
