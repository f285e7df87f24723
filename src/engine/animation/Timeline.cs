namespace Engine;

public sealed class Timeline : Asset
{
    public double Duration { get; set; }
    public double FrameRate { get; set; } = 60;
    public List<Track> Tracks { get; } = [];
}

public abstract class Track
{
    public string Name { get; set; } = "";
    public List<Marker> Markers { get; } = [];
    public virtual void Evaluate(TimelinePlayer player, object? binding, double time) { }
}

public class Marker
{
    public double Time { get; set; }
}

public interface IMarkerReceiver
{
    void OnMarker(TimelinePlayer player, Marker marker);
}

/// <summary>The bound object is on while a clip lasts.</summary>
public sealed class ActiveTrack : Track;

/// <summary>Plays clips on the bound object.</summary>
public sealed class ClipTrack : Track;

public sealed class SoundTrack : Track;

public sealed class ControlTrack : Track
{
    public List<ControlClip> Clips { get; } = [];
}

public sealed class ControlClip
{
    public double Start { get; set; }
    public double End { get; set; }
    public bool DrivesParticles { get; set; }
    public uint Seed { get; set; }
}
