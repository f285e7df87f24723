using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>From now on they have eyes for nobody else. He stands behind his shield as long as it holds.</summary>
[Shows(ActiveAbilityType.Taunt)]
public sealed class TauntVisuals : CurseAbilityVisuals
{
    private HashSet<UnitView> Taunted => GetRemainingEffectActivationsFor(EffectType.Taunted_OnlySpecificTargets);

    protected override IEnumerator TurnToAim() => Utils.Actions.Rotate.WaitForCasterRotationTowards(Taunted.FirstOrDefault());

    protected override IEnumerator Show()
    {
        yield return Curse();
        if (AddShield() is { } shield) shield.ShieldIdleBlendParameterName = "ShelledUpIdle";
        yield return TurnHere(Taunted);
    }
}
