/*
 * Runs a normal attack and, if the subclass says that the weapon sweeps, adds strikes with the
 * same damage, profile and hits. The target's extra strike is supplied as the custom part of the
 * normal attack, and the other units are struck afterwards in one atomic group. Subclasses choose
 * the weapons, the condition and the other targets.
 */
namespace KalnBattle;

/// <summary>A regular attack that, with some weapons, strikes the target a second time and also other units near it.</summary>
public abstract class SweepingAttack(TriggeredAbilityType source) : Brem_NormalAttackAbility
{
    protected abstract bool Sweeps(WeaponProfile weapon);

    /// <summary>Whether the target takes the additional strike too.</summary>
    protected abstract AbilityTrigger StrikesTargetAgain { get; }

    protected abstract TargetsSelector GetAdditionalTargets(WeaponProfile weapon);

    /// <summary>The behaviour for the other targets after all strikes.</summary>
    protected virtual AbilityBehaviour AfterStrikes(TargetsSelector additionalTargets) => DSL.Nothing();

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Without a fitting weapon nothing happens at all, and no triggered abilities run.
        if (FindAttackWeapon(entities) is not { } weapon) return;
        if (!Sweeps(weapon))
        {
            ExecuteWithWeapon(abilityState, entities, weapon);
            return;
        }
        var others = GetAdditionalTargets(weapon);
        ExecuteInformWeapon(weapon, entities, useSpecial: false);
        ExecuteNormalAttack(abilityState, entities, weapon);
        ExecuteAtomic(
            DSL.Foreach(others, unit => DSL.Attack(DSL.Caster, unit, AdditionalStrike(abilityState, unit), new() { SourceAbility = AbilityType })),
            entities, GroupType.Ability_AtomicGroup);
        // The follow-up comes before the triggered abilities, which therefore meet its results.
        Execute(AfterStrikes(others), entities);
        ExecuteTriggerAbilities(entities, weapon);
    }

    protected override AbilityBehaviour GetCustomNormalAttackBehaviour(AbilityState abilityState) =>
        DSL.If(StrikesTargetAgain, AdditionalStrike(abilityState, DSL.Target));

    /// <summary>
    /// The strike carries the source given by the subclass, not the ability's own type, so it can
    /// be told apart from the normal attack.
    /// </summary>
    private AbilityBehaviour AdditionalStrike(AbilityState abilityState, ITargetsSelector target) =>
        DSL.AttackDamage(DSL.Caster, target, MinMaxDamage(abilityState), DSL.Direct(GetDamageProfile()), DSL.Direct(GetHits()), source);

    public override DamagePredictionResult PredictAttack(AbilityEntities entities, AbilityState abilityState, bool bypassArmor)
    {
        var attack = base.PredictAttack(entities, abilityState, bypassArmor);
        if (FindAttackWeapon(entities) is not { } weapon || !Sweeps(weapon)) return attack;
        // The extra strike is predicted on its own and the normal attack is added to it, so the
        // result covers both.
        var prediction = BattleQuery.GetMultiHitAttackPrediction(
            entities.Caster, entities.Target, entities.CasterPosition, AbilityType, MinMaxDamage(abilityState, isPrediction: true).Calculate(entities),
            GetDamageProfile(), BattleQuery.GetAttackHits(entities.Caster, entities.Target, AbilityType, GetHits()));
        prediction.Add(attack);
        return prediction;
    }
}
