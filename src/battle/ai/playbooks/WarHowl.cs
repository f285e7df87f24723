using KalnCore;

namespace KalnBattle.AI;

/// <summary>Is more likely to use the ability the more friends have a target, and considers it only if the caster has one.</summary>
public sealed class WarHowlPlaybook() : Playbook<WarHowlAbility>(ActiveAbilityType.WarHowl)
{
    protected override Fix64 GetUseProbability(IEntity unit)
    {
        if (!EnemyCouldBeDamagedWithNormalAttack(unit)) return Fix64.Zero;
        int attackers = Ability.OtherBuffTargets().SelectUniqueUnits(new AbilityEntities(owner: unit)).Count(EnemyCouldBeDamagedWithNormalAttack);
        return attackers switch { 0 => Fix64.Half, 1 => (Fix64)3 / 4, _ => Fix64.One };
    }

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => 1, minUtility: 1);
}
