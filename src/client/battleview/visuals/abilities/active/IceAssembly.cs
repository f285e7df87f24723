using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The ice around the caster turns into strength.</summary>
[Shows(ActiveAbilityType.IceAssembly)]
public sealed class IceAssemblyVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Draw(GetEffectRefreshingTiles(EffectType.Ice));
        yield return Bless();
    }
}
