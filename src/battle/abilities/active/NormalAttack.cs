/*
 * Deals one hit worth the caster's Attack stat; AttackAmount feeds both the real attack and its
 * prediction, so an override changes the two together.
 */
namespace KalnBattle;

/// <summary>A single hit with the caster's attack, without a damage profile.</summary>
public class NormalAttackAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Normal;
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => true;

    /// <summary>The damage of a hit.</summary>
    public virtual IAmountFormula AttackAmount(AbilityState abilityState) => DSL.StatAmount(DSL.Caster, StatType.Attack);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) => Attack(abilityState);

    /// <summary>
    /// The NormalAttack event comes after the hit, so abilities that react to it find the damage
    /// already dealt.
    /// </summary>
    protected AbilityBehaviour Attack(AbilityState abilityState) =>
        DSL.AttackWithAttackDamage(DSL.Caster, DSL.Target, AttackAmount(abilityState), AbilityType) & DSL.EvaluateAbilities(EventTriggerType.NormalAttack);

    /// <summary>
    /// Takes the average of the formula instead of a drawn value, and a fixed count of one hit.
    /// </summary>
    public override DamagePredictionResult PredictAttack(AbilityEntities entities, AbilityState abilityState, bool bypassArmor) =>
        BattleQuery.GetAttackPrediction(
            entities.Caster, entities.Target, entities.CasterTile, AbilityType, () => AttackAmount(abilityState).CalculateAverage(entities), static () => 1,
            bypassArmor);
}
