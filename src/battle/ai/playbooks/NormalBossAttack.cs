/*
 * Scores each target of a boss attack from one caster position. A place value, shared by all
 * targets of that position, is combined with the utility of the predicted damage and a bonus for
 * targets without bleeding. Each target yields one action in the bucket, and no targets means an
 * empty bucket.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers positions that cover many enemies and few friends, and targets that are not bleeding yet.</summary>
public sealed class NormalBossAttackPlaybook() : Playbook<NormalBossAttackAbility>(ActiveAbilityType.NormalBossAttack)
{
    private const int UtilityPerUnit = 100, NotBleedingUtility = 100;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var bucket = new Bucket<UnitAction>();
        var (unit, tiles) = (DSL.Entity(caster), DSL.Entities(casterPosition.Tiles ?? []));
        // Three enemies and one friend give 100 * (3 - 1) = 200. If friends outnumber enemies, the
        // value is negative and lowers every action from this position.
        Fix64 place = UtilityPerUnit * (DSL.Enemies(unit, tiles).SelectUniqueUnits().Count - DSL.Friends(unit, tiles).SelectUniqueUnits().Count);
        var context = new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile, casterTiles: casterPosition.Tiles);
        foreach (var target in Ability.PossibleTargets().SelectUniqueUnits(context))
        {
            var utility = place + CalculateUtilityFromDamageEvent(
                new ProbableDamageEvent(target, Query.GetNormalAttackPrediction(caster, target, casterPosition.MainTile)), caster, casterPosition);
            if (DSL.EntitiesWithEffects(DSL.Entity(target), [EffectType.Bleeding]).Count() == 0) utility += NotBleedingUtility;
            bucket.AddAction(GenerateAction(casterPosition, target, utility));
        }
        return bucket;
    }
}
