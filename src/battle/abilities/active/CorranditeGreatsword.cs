/*
 * Toggles the owner between two stances that are held as effects. ExecuteBehaviour looks for the
 * strike effect and swaps one set of effects for the other. The static methods take a DSL factory
 * and read this ability's configuration through the caster, so the stance effects and the sweep
 * attack can be built without an instance of the ability.
 */
namespace KalnBattle;

/// <summary>Switches between two stances: in one the caster strikes single enemies and keeps overwatch, in the other it sweeps.</summary>
public sealed class CorranditeGreatswordAbility() : AActiveAbility(
    new(true, TargetingRange.CasterOnly, RangedBool.False, TargetingRule.AddCaster), AbilityAttackType.Others)
{
    /// <summary>
    /// Switching neither ends the turn nor uses up the ability.
    /// </summary>
    public override IAbilityTrigger EndsTurn() => DSL.False;
    public override bool ActiveAbilityIsUsed(IEntity caster) => false;
    public override bool ResetAbilityOnOwnerEndTurn() => true;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Leaving the strike stance must remove everything AddStrikeEffects adds, or the caster
        // would keep overwatch while sweeping. The hit reduction tied to the strike stance goes as
        // well.
        var sweep = DSL.AddEffect(EffectType.CorranditeGreatswordSweep, AbilityStateReference, DSL.Owner)
            + DSL.RemoveEffect(DSL.Owner, EffectType.CorranditeGreatswordStrike)
            + DSL.RemoveEffect(DSL.Owner, EffectType.CorranditeGreatswordStrike_Overwatching)
            + DSL.RemoveEffect(DSL.Owner, EffectType.Overwatch_AutoAttack)
            + DSL.RemoveEffect(DSL.Owner, EffectType.CorranditeGreatsword_StrikeHitReduction);
        var strike = AddStrikeEffects(DSL, AbilityStateReference) + DSL.RemoveEffect(DSL.Owner, EffectType.CorranditeGreatswordSweep);
        // A caster in neither stance has no strike effect, and so enters the strike stance first.
        Execute(DSL.If(DSL.HasEffect(DSL.Owner, EffectType.CorranditeGreatswordStrike), sweep, strike), entities);
    }

    /// <summary>Puts the owner into the stance in which it strikes single enemies and keeps overwatch.</summary>
    public static AbilityBehaviour AddStrikeEffects(DSLFactory dsl, IAbilityStateSelector abilityStateReference) =>
        dsl.AddEffect(EffectType.CorranditeGreatswordStrike, abilityStateReference, dsl.Owner)
        + dsl.AddEffect(EffectType.CorranditeGreatswordStrike_Overwatching, abilityStateReference, dsl.Owner)
        + dsl.AddEffect(EffectType.Overwatch_AutoAttack, abilityStateReference, dsl.Owner);

    // The targets and damage of a sweep besides its main target

    public static TargetsSelector GetSweepAdditionalTargets(DSLFactory dsl) =>
        dsl.AdjacentEnemies(dsl.Caster, dsl.CasterTile, unique: true) & dsl.AdjacentUnits(dsl.Target, unique: true);

    /// <summary>
    /// A prediction shows the average, and a real attack rolls. With 4 and 8 configured, the
    /// prediction is 6 and the roll lies between 4 and 8.
    /// </summary>
    public static IAmountFormula GetAdditionalTargetsDamage(DSLFactory dsl, bool isPrediction)
    {
        var min = dsl.ConfigVar(ActiveAbilityType.CorranditeGreatsword, dsl.Caster, Var.minDmg);
        var max = dsl.ConfigVar(ActiveAbilityType.CorranditeGreatsword, dsl.Caster, Var.maxDmg);
        return isPrediction ? dsl.Average(min, max) : dsl.RandomAmount(min, max);
    }

    public static IAmountFormula GetAdditionalTargetsHits(DSLFactory dsl) =>
        dsl.ConfigConst(ActiveAbilityType.CorranditeGreatsword, dsl.Caster, Const.nrOfHits_2);

    /// <summary>
    /// Null if the configuration has no damage profile, so callers must handle that.
    /// </summary>
    public static DamageProfileType? GetAdditionalTargetsDamageProfileType(AbilityConfiguration config) => config.GetDamageProfile();
}
