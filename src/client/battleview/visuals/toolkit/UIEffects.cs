#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Effects over the screen.</summary>
    public sealed class UIEffects(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public SceneObject ShowInUi(SceneObject template) => default;
        public void ShowFlashVignette(AUnitView unitToFollow) { }
        public void ShowMissedFlyout(AUnitView unit) { }
    }
}
