using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The enemies can attack only the caster from now on. He stays behind his shield for as long as it lasts.</summary>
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
