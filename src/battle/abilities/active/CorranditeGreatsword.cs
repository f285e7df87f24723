namespace KalnBattle;

public partial class CorranditeGreatswordAbility
{
    /// <summary>Puts the owner into the stance in which it strikes single enemies and keeps watch.</summary>
    public static AbilityBehaviour AddStrikeEffects(DSLFactory dsl, IAbilityStateSelector abilityStateReference) =>
        dsl.AddEffect(EffectType.CorranditeGreatswordStrike, abilityStateReference, dsl.Owner)
        + dsl.AddEffect(EffectType.CorranditeGreatswordStrike_Overwatching, abilityStateReference, dsl.Owner)
        + dsl.AddEffect(EffectType.Overwatch_AutoAttack, abilityStateReference, dsl.Owner);

    // What a sweep does to others than its target

    public static TargetsSelector GetSweepAdditionalTargets(DSLFactory dsl) =>
        dsl.AdjacentEnemies(dsl.Caster, dsl.CasterTile, unique: true) & dsl.AdjacentUnits(dsl.Target, unique: true);

    public static IAmountFormula GetAdditionalTargetsDamage(DSLFactory dsl, bool isPrediction)
    {
        var min = dsl.ConfigVar(ActiveAbilityType.CorranditeGreatsword, dsl.Caster, Var.minDmg);
        var max = dsl.ConfigVar(ActiveAbilityType.CorranditeGreatsword, dsl.Caster, Var.maxDmg);
        return isPrediction ? dsl.Average(min, max) : dsl.RandomAmount(min, max);
    }

    public static IAmountFormula GetAdditionalTargetsHits(DSLFactory dsl) =>
        dsl.ConfigConst(ActiveAbilityType.CorranditeGreatsword, dsl.Caster, Const.nrOfHits_2);

    public static DamageProfileType? GetAdditionalTargetsDamageProfileType(AbilityConfiguration config) => config.GetDamageProfile();
}
