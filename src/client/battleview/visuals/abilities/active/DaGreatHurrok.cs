using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>A cry summons friends and strengthens all who hear it.</summary>
[Shows(ActiveAbilityType.DaGreatHurrok)]
public sealed class DaGreatHurrokVisuals() : AddressingVisuals(Move.Bless)
{
    protected override IEnumerator Show()
    {
        yield return Summon(Arrival.FromFar, apart: 0);
        Utils.Effects.Camera.PlayMinorCameraShake();
        yield return Bless();
    }
}
