using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>All fires around the caster turn into his shield.</summary>
[Shows(ActiveAbilityType.FlameShield)]
public sealed class FlameShieldVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Draw([.. GetEffectRefreshingTiles(EffectType.Fire), .. GetRemainingArmorChangingUnits()]);
        var shield = Utils.Stream.Messages.GetShieldMessage();
        // The losses of other units are shown before the caster's gain.
        ExecuteStepMessages(StepType.ChangeStats, constraint: step => step.EntityId != RootGroup.EntityId);
        ExecuteChangeStatMessages(RootGroup.EntityId);
        if (shield != null && !Caster.IsNullOrDisposed())
        {
            RaiseShield(shield);
            // An earlier shield is replaced.
            Caster.UpdateShieldView();
        }
        yield return Bless();
    }
}
