/*
 * Keeps at most one running bank sound per effect name, so that a second start replaces the first
 * and the name alone is enough to end it.
 */
#nullable disable annotations
using Engine;

namespace KalnClient;

/// <summary>Starts and ends sounds that last, by the names of their effects.</summary>
public sealed class EffectsPlayer : Behaviour
{
    private const int FadeMs = 150;

    private static readonly Dictionary<string, string> Sounds = new() { ["SFX_UI_meter_fill_loop"] = "meterFillLoop" };
    private readonly Dictionary<string, uint> _playing = [];

    public void PlayEffect(string name)
    {
        StopEffect(name);
        _playing[name] = SoundBanks.Post(Sounds.GetValueOrDefault(name, name), SceneObject, null);
    }

    public void StopEffect(string name)
    {
        // An id of 0 counts as a sound that never started.
        if (_playing.Remove(name, out var sound) && sound != 0) SoundBanks.Stop(sound, FadeMs);
    }
}
