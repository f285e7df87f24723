using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Bombs for all whom it passes. One does not go off.</summary>
[Shows(ActiveAbilityType.AirshipStrike_Attack)]
public sealed class AirshipStrike_AttackVisuals : StyledAbilityVisuals
{
    protected override string SoundName => "bombard";

    protected override IEnumerator Show()
    {
        yield return Flyby();
        yield return Summon(Arrival.FromSky);
    }
}
