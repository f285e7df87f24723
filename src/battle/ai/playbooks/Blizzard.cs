/*
 * Offers the number of enemies in range as the utility and the number of all living enemies as the
 * minimum.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Uses the ability only when it reaches every enemy. Summoned enemies do not count.</summary>
public sealed class BlizzardPlaybook() : Playbook<BlizzardAbility>(ActiveAbilityType.Blizzard)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // With three of four enemies in range, 3 stays below the minimum of 4 and the ability is
        // not used.
        return GenerateBucket(casterPosition, caster, Count(Ability.EnemiesInRange()), minUtility: Count(DSL.Enemies(DSL.Caster, DSL.AllAliveUnits())));

        int Count(TargetsSelector enemies) =>
            enemies.SelectUniqueUnits(new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile)).Count(enemy => !enemy.HasTrait(UnitTrait.Summon));
    }
}
