namespace Engine;

public sealed class Timeline : Asset
{
    public double Duration { get; set; }
    public double FrameRate { get; set; } = 60;
    public List<Track> Tracks { get; } = [];
}

/// <summary>A line of clips and markers that act on one bound object.</summary>
public abstract class Track
{
    public string Name { get; set; } = "";
    public List<Marker> Markers { get; } = [];
    public virtual void Evaluate(TimelinePlayer player, object? binding, double time) { }

    internal static SceneObject? ObjectOf(object? binding) => binding as SceneObject ?? (binding as Component)?.SceneObject;
}

/// <summary>A moment on a timeline. When the player passes it, the receivers on the track's bound object are called or, for a track without one, the receivers on the player's object.</summary>
public class Marker
{
    public double Time { get; set; }
}

public interface IMarkerReceiver
{
    void OnMarker(TimelinePlayer player, Marker marker);
}

/// <summary>Calls a method by name on the bound component, or on all components of the bound object.</summary>
public sealed class CallMarker(string method, object? argument = null) : Marker
{
    public string Method => method;
    public object? Argument => argument;
}

/// <summary>Switches the bound object on while a clip lasts, and off between clips.</summary>
public sealed class ActiveTrack : Track
{
    public List<(double Start, double End)> Clips { get; } = [];

    public override void Evaluate(TimelinePlayer player, object? binding, double time)
    {
        if (ObjectOf(binding) is not { } target || target == null) return;
        var on = false;
        foreach (var (start, end) in Clips) on |= time >= start && (time < end || end >= player.Duration && time >= end);
        target.SetActive(on);
    }
}

/// <summary>Plays clips on the bound object. Between two clips the pose stays.</summary>
public sealed class ClipTrack : Track
{
    public List<(double Start, Clip Clip)> Clips { get; } = [];

    public override void Evaluate(TimelinePlayer player, object? binding, double time)
    {
        if (ObjectOf(binding) is not { } target || target == null) return;
        var at = -1;
        for (var i = 0; i < Clips.Count; i++)
            if (Clips[i].Start <= time && (at < 0 || Clips[i].Start >= Clips[at].Start)) at = i;
        if (at >= 0) Clips[at].Clip.Pose?.Invoke(target.Transform, Clips[at].Clip.Fold((float)(time - Clips[at].Start), Clips[at].Clip.Wrap));
    }
}

/// <summary>Posts sound events on the bound object, or else on the player's.</summary>
public sealed class SoundTrack : Track
{
    public List<(double Time, string SoundEvent)> Sounds { get; } = [];

    public override void Evaluate(TimelinePlayer player, object? binding, double time)
    {
        foreach (var (at, sound) in Sounds)
            if (player.Passes(at)) SoundBanks.Post(sound, ObjectOf(binding) ?? player.SceneObject, null);
    }
}

/// <summary>Plays the bound particle system during the clips with <see cref="ControlClip.DrivesParticles"/>, and stops it between them.</summary>
public sealed class ControlTrack : Track
{
    public List<ControlClip> Clips { get; } = [];

    public override void Evaluate(TimelinePlayer player, object? binding, double time)
    {
        if (ObjectOf(binding)?.Get<ParticleSystem>() is not { } particles) return;
        ControlClip? now = null;
        var driven = false;
        foreach (var clip in Clips)
        {
            driven |= clip.DrivesParticles;
            if (clip.DrivesParticles && time >= clip.Start && time < clip.End) now = clip;
        }
        if (!driven || particles.Playing == now is not null) return;
        if (now == null) { particles.Stop(); return; }
        if (now.Seed != 0) (particles.AutoSeed, particles.Seed) = (false, now.Seed);
        particles.Play();
    }
}

public sealed class ControlClip
{
    public double Start { get; set; }
    public double End { get; set; }
    public bool DrivesParticles { get; set; }
    public uint Seed { get; set; }
}
