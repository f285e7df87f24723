#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Sounds of effects.</summary>
    public sealed class SoundEffects(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public void PlaySfx(SoundEvent sfx) { }
        public void PlaySfx(StoppableSound soundEffect) { }
        public void PlaySfx(PlaySoundEffect soundComponent) { }
        public void PlaySoundEvent(string eventName) { }
        public void PreventRegularDeathSound(AUnitView unit) { }
    }
}
