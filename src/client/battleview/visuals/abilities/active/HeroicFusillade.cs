using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The caster runs to his target and fires at all units around.</summary>
[Shows(ActiveAbilityType.HeroicFusillade)]
public sealed class HeroicFusilladeVisuals : StyledAbilityVisuals
{
    private const float Pause = 0.05f;
    protected override bool RunsFirst => true;

    protected override IEnumerator Show()
    {
        yield return Run();
        yield return Salvo(Pause);
    }
}
