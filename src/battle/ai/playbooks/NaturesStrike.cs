
/*
 * Adds the count of enemy summons to the count of enemies and requires a total of at least 4. One
 * summon that both selectors match and two other enemies give 1 + 3 = 4, which is just enough.
 */
namespace KalnBattle.AI;

/// <summary>Uses the ability when it reaches enough enemies. Summoned enemies count twice.</summary>
public sealed class NaturesStrikePlaybook() : Playbook<NaturesStrikeAbility>(ActiveAbilityType.NaturesStrike)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var context = new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile);
        return GenerateBucket(
            casterPosition, caster, Ability.GetEnemySummonsSelector().Count(context) + Ability.GetEnemiesSelector().Count(context), minUtility: 4);
    }
}
