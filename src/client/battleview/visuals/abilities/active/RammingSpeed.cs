using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The caster drives to the target in one go, and through the unit at its end.</summary>
[Shows(ActiveAbilityType.RammingSpeed)]
public sealed class RammingSpeedVisuals : StyledAbilityVisuals
{
    protected override bool RunsFirst => true;
    public float DelayAfterStartupFx = 0.1f;

    /// <summary>If the target has struck back during the charge, only the impact is shown.</summary>
    protected override void Animate()
    {
        if (OwnMoves().Count == 0 || HitTargets.Count == 0 || !RootGroup.GetGroupMessages(GroupType.Ability_Power).Exists(answer => answer.EntityId == HitTargets[0].EntityId)) base.Animate();
    }

    protected override IEnumerator Show()
    {
        ShowAt(Caster, "ring", 0.8f);
        yield return Utils.Flow.Wait.WaitForSeconds(DelayAfterStartupFx);
        yield return Charge(rams: true);
    }
}
