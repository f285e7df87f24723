using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The board itself is shelled until the battle is over, also where nobody stands.</summary>
[Shows(TriggeredAbilityType.EnvEndBombardment), Shows(EffectType.EnvEndBombardment)]
public sealed class EnvEndBombardmentVisuals : StyledPassiveVisuals
{
    private const float TimeBetweenExplosions = 0.07f;
    protected override bool Shakes => true;
    protected override IEnumerator Show() => Bombard(TimeBetweenExplosions);
}
