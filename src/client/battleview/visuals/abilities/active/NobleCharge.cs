using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>The caster rides into the target and takes its place.</summary>
[Shows(ActiveAbilityType.NobleCharge)]
public sealed class NobleChargeVisuals : StyledAbilityVisuals
{
    private const float GivesWayTime = 0.18f;

    protected override bool RunsFirst => true;

    protected override void Animate()
    {
        // If the target can't be pushed, the caster attacks from the tile where he has stopped.
        if (AbilityVisualsUtils.StreamMessages.GetMoves(RootGroup).TrueForAll(step => step.EntityId == Caster.EntityId)) Utils.Actions.Animate.SetAnimatorTrigger(Caster, "Short");
        base.Animate();
    }

    protected override IEnumerator Show()
    {
        yield return Run(rams: true);
        // The target is pushed before its damage is shown, because the number would stand over the rider otherwise.
        Push();
        yield return Utils.Flow.Wait.WaitForSeconds(GivesWayTime);
        yield return Blow(Gesture.Lie);
    }
}
