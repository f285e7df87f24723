using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>One more attack with the unit's own weapon.</summary>
[Shows(TriggeredAbilityType.MartialApotheosis, TriggeredAbilityType.MomentShackle_Attack, TriggeredAbilityType.HatefulAssault_ExtraAttack)]
public class ExtraAttackVisuals : StyledPassiveVisuals
{
    protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.NeedsNormalAttackVisuals);

    protected override IEnumerator Show()
    {
        if (HitTargets.Count == 0) yield break;
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowardsInitialTarget();
        var profile = Utils.Actions.Attack.GetAttackDamageProfile(HitTargets[0].GetStepMessage(StepType.Info));
        yield return Utils.Actions.Attack.PlayCasterNormalAttackVisuals(
            HitTargets, profile, isMelee: Utils.Board.Geometry.GetDistance(Caster, GetInitialTarget()) <= 1, isSpecial: false);
    }
}
