#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Lets units die.</summary>
    public sealed class DeathActions(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public void PlayDead(AUnitView unit) { }
        public void PlayDead(List<AUnitView> units) { }
        public void PlayDead(List<StepMessage> messages) { }
    }
}
