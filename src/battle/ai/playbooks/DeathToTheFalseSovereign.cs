using KalnCore;

namespace KalnBattle.AI;

/// <summary>Strikes again, the target or one of those beside it.</summary>
public sealed class DeathToTheFalseSovereignPlaybook()
    : StrikingPassivePlaybook<DeathToTheFalseSovereignAbility>(TriggeredAbilityType.DeathToTheFalseSovereign)
{
    private bool _isScoring;

    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        // The blows of one ability make those of another worth more, and the other way round: that must end somewhere.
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
