using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Fires a great number of shots, which may also hit the shooter.</summary>
[Shows(ActiveAbilityType.PokkaPokkaPokka)]
public sealed class PokkaPokkaPokkaVisuals : StyledAbilityVisuals
{
    public float shakeAmount = 0.5f;
    private const float Pause = 0.03f;
    private const int LeastShots = 9;

    protected override IEnumerator Show()
    {
        Utils.Effects.Camera.PlayMinorCameraShake(shakeAmount);
        // Most of the shots miss.
        if (HitTargets.Count > 0) yield return Spray(PlaceOf(HitTargets[0]), LeastShots - HitTargets.Count, 0.05f);
        yield return Salvo(Pause);
        yield return Suffer();
    }
}
