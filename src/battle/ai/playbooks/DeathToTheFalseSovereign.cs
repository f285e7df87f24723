using KalnCore;

namespace KalnBattle.AI;

/// <summary>Adds the average utility of the second attack, which hits the target or a unit next to it.</summary>
public sealed class DeathToTheFalseSovereignPlaybook()
    : StrikingPassivePlaybook<DeathToTheFalseSovereignAbility>(TriggeredAbilityType.DeathToTheFalseSovereign)
{
    private bool _isScoring;

    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        // Scoring the second attack asks the playbooks of all passive abilities again, so two such abilities would call each other forever.
        if (_isScoring || utilityCase.AbilityType?.TriggeredAbility == TriggeredAbilityType) return 0;
        var (caster, tile, target) = (utilityCase.Caster, utilityCase.CasterTile, utilityCase.Target);
        var targets = Ability.GetValidTargets(DSL.Entity(target)).Select(new AbilityEntities(caster: caster, target: target, casterTile: tile));
        _isScoring = true;
        try
        {
            return Average(targets, unit => Score(caster, utilityCase.CasterPosition, unit, Query.GetNormalAttackPrediction(caster, unit, tile)));
        }
        finally
        {
            _isScoring = false;
        }
    }
}
