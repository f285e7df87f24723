using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>All fires around end in a shield.</summary>
[Shows(ActiveAbilityType.FlameShield)]
public sealed class FlameShieldVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Draw([.. GetEffectRefreshingTiles(EffectType.Fire), .. GetRemainingArmorChangingUnits()]);
        var shield = Utils.Stream.Messages.GetShieldMessage();
        // What the others lose is told before what the caster gains by it.
        ExecuteStepMessages(StepType.ChangeStats, constraint: step => step.EntityId != RootGroup.EntityId);
        ExecuteChangeStatMessages(RootGroup.EntityId);
        if (shield != null && !Caster.IsNullOrDisposed())
        {
            RaiseShield(shield);
            // One that he had before makes room.
            Caster.UpdateShieldView();
        }
        yield return Bless();
    }
}
