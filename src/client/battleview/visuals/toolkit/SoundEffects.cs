/*
 * Sends sounds to the shared SoundPlayer, or to the ability's sound config for named events, and
 * stays silent when the player or the config is missing, so that visuals need no checks of their
 * own.
 */
namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Plays the sounds of effects.</summary>
    public sealed class SoundEffects(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public void PlaySfx(SoundEvent? sfx)
        {
            if (sfx != null) SoundPlayer.Instance?.PlaySfx(sfx);
        }

        public void PlaySfx(StoppableSound soundEffect) => SoundPlayer.Instance?.PlaySfx(soundEffect);

        public void PlaySfx(PlaySoundEffect soundComponent)
        {
            if (soundComponent != null) PlaySfx(soundComponent.Sound);
        }

        /// <summary>Plays one of the ability's own sounds.</summary>
        public void PlaySoundEvent(string eventName) => Shared.AbilityContext?.GetSoundConfigToUse()?.PlaySoundEvent(eventName);
        /// <summary>
        /// Works through the unit's own EffectsRedirector, so other units aren't affected.
        /// </summary>
        public void PreventRegularDeathSound(AUnitView unit) => unit?.EffectsRedirector.Prevent(AUnitView.DeathSound);
    }
}
