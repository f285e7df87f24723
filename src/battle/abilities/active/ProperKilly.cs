/*
 * Adds a first strike in front of the regular melee attack and leaves ranged attacks as they are.
 * ExecuteBehaviour picks the weapon and runs the special attack as one atomic group; PredictAttack
 * rebuilds the same sequence for the preview, so a change to one needs the same change in the
 * other.
 */
namespace KalnBattle;

/// <summary>In melee, strikes all enemies next to both target and caster: first for a share of the target's health, then regularly. After that it stuns them.</summary>
public sealed class ProperKilly_NormalAttackAbility : Brem_NormalAttackAbility
{
    /// <summary>
    /// The intersection keeps enemies that touch both units; the target itself is added separately.
    /// </summary>
    public ITargetsSelector GetAttackTargets(TargetsSelector initialTarget) =>
        initialTarget + (DSL.AdjacentEnemies(DSL.Caster, unique: true) & DSL.AdjacentUnits(initialTarget, unique: true));

    /// <summary>
    /// Based on maximum health, so wounds do not lower it: at 10 percent, a target with 1000
    /// maximum health and 300 left gives 100.
    /// </summary>
    private IAmountFormula GetFirstAttackDamage() => DSL.PercentageOf(DSL.StatAmount(DSL.Target, StatType.Health, StatPart.Maximum), Constant(Const.dmgPct));

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        if (FindAttackWeapon(entities) is not { } weapon) return;
        if (weapon.IsRanged)
        {
            ExecuteWithWeapon(abilityState, entities, weapon);
            return;
        }
        // The weapon is announced before the strikes, and triggered abilities run only after the
        // whole atomic group.
        ExecuteInformWeapon(weapon, entities, useSpecial: false);
        ExecuteAtomic(CreateSpecialAttack(abilityState, entities, weapon), entities, GroupType.Ability_AtomicGroup);
        ExecuteTriggerAbilities(entities, weapon);
    }

    private AbilityBehaviour CreateSpecialAttack(AbilityState abilityState, AbilityEntities entities, WeaponProfile weapon)
    {
        var targets = GetAttackTargets(DSL.Target);
        var hits = DSL.Direct(GetHits());
        // Critical hits and hit modifiers are switched off, so the configured share and number of
        // hits stay as they are.
        var firstStrike = DSL.AttackWithAttackDamage(
            DSL.Owner, targets, GetFirstAttackDamage(), GetDamageProfileOrDefault(DamageProfileType.Power), hits, TriggeredAbilityType.ProperKilly,
            new() { PreventCrit = true, PreventHitModifiers = true });
        return DSL.Group(firstStrike, DSL.Target, GroupType.ProperKilly_Attack1) &
            DSL.Group(GetAttackDamageBehaviour(abilityState, entities, weapon, targets), DSL.Target, GroupType.ProperKilly_Attack2) &
            DSL.If(hits, DSL.AddEffect(EffectType.Stunned, AbilityStateReference, DSL.Owner, targets, DSL.TurnsFromRounds(1)));
    }

    public override DamagePredictionResult PredictAttack(AbilityEntities entities, AbilityState abilityState, bool bypassArmor)
    {
        // Computed before the loop below changes HitIndex on the shared entities.
        var attack = base.PredictAttack(entities, abilityState, bypassArmor);
        if (FindAttackWeapon(entities) is not { } weapon || weapon.IsRanged) return attack;
        var prediction = PredictFirstStrike(entities, null);
        // The first hit is already in the prediction, so the loop starts at 1: with three hits it
        // adds those with index 1 and 2. Each gets the damage so far, to build on what the earlier
        // hits did.
        for (int hit = 1; hit < GetHits(); hit++)
        {
            entities.HitIndex = hit;
            prediction.Add(PredictFirstStrike(entities, prediction.DefaultBlockScenario.Damage));
        }
        prediction.Add(attack);
        return prediction;
    }

    private DamagePredictionResult PredictFirstStrike(AbilityEntities entities, DamagePredictionDamage? previousHits) => BattleQuery.GetAttackPrediction(
        entities, () => GetFirstAttackDamage().Calculate(entities), static () => 1, bypassArmor: false,
        BattleQuery.GetDamageProfile(GetDamageProfileOrDefault(DamageProfileType.Power))?.Value, entities.Target.GetStat(StatType.Health, StatPart.Current),
        previousHitsPrediction: previousHits);
}
