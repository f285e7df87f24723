namespace Engine;

[StepIn(Phase.Timelines)]
public sealed class TimelinePlayer : Behaviour
{
    [Setting] private Dictionary<Track, object?> _bindings = [];
    private readonly List<(Track Track, Marker Marker)> _passed = [];
    private bool _begun, _stepping;

    public Timeline? Timeline { get; set; }

    [State] public double Time { get; set; }

    /// <summary>The time of the last step: markers between it and <see cref="Time"/> were passed just now.</summary>
    public double PreviousTime { get; private set; }
    public double Duration => Timeline?.Duration ?? 0;
    public bool Playing { get; private set; }
    public bool PlayOnEnable { get; set; }
    public bool Loop { get; set; }

    /// <summary>Raised when the timeline has ended, after <see cref="Stop"/>, and when the player is switched off while it plays.</summary>
    public event Action? Stopped;

    /// <summary>Plays on from the present time.</summary>
    public void Play()
    {
        (_begun, Playing) = (true, true);
        PreviousTime = Time;
    }

    public void Pause() => Playing = false;
    public void Resume() => Playing = _begun;

    /// <summary>Goes back to the start. What the tracks have changed stays.</summary>
    public void Stop()
    {
        Time = PreviousTime = 0;
        End();
    }

    /// <summary>Shows the present time without markers and sounds, which belong to playing.</summary>
    public void Evaluate()
    {
        PreviousTime = Time;
        EvaluateTracks();
    }

    /// <summary>Called after tracks were changed. Tracks are read anew at each step, so only the markers that were just passed have to be forgotten.</summary>
    public void Rebuild() => PreviousTime = Time;

    public object? GetBinding(Track track) => _bindings.GetValueOrDefault(track) is { } found && found is not EngineObject { Destroyed: true } ? found : null;

    public void SetBinding(Track track, object? target)
    {
        if (target == null) _bindings.Remove(track);
        else _bindings[track] = target;
    }

    /// <summary>Whether the current step passes this time. The last moment belongs to the step that ends the timeline.</summary>
    internal bool Passes(double time) => _stepping && time >= PreviousTime && (time < Time || Time >= Duration && time >= Duration && PreviousTime < Duration);

    internal override void EngineEnabled()
    {
        if (!PlayOnEnable) return;
        Time = 0;
        Play();
    }

    internal override void EngineDisabled() => End();

    internal override void EngineStep()
    {
        if (!Playing || Timeline == null) return;
        PreviousTime = Time;
        Time = Math.Min(Time + Clock.Delta, Math.Max(Duration, Time));
        var now = Time;
        _stepping = true;
        try
        {
            EvaluateTracks();
            if (Playing && Time == now) TellMarkers(now);
        }
        finally { _stepping = false; }
        // A marker or track may have moved, paused or stopped the player.
        if (!Playing || Time != now || now < Duration) return;
        if (Loop && Duration > 0) Time = 0;
        else Stop();
    }

    private void EvaluateTracks()
    {
        if (Timeline is not { } timeline) return;
        for (var i = 0; i < timeline.Tracks.Count; i++) timeline.Tracks[i].Evaluate(this, GetBinding(timeline.Tracks[i]), Time);
    }

    private void TellMarkers(double now)
    {
        _passed.Clear();
        foreach (var track in Timeline!.Tracks)
            foreach (var marker in track.Markers)
                if (Passes(marker.Time)) _passed.Add((track, marker));
        if (_passed.Count > 1)
        {
            var sorted = _passed.OrderBy(p => p.Marker.Time).ToArray();
            _passed.Clear();
            _passed.AddRange(sorted);
        }
        for (var i = 0; i < _passed.Count && Playing && Time == now; i++) Tell(_passed[i].Track, _passed[i].Marker);
    }

    private void Tell(Track track, Marker marker)
    {
        var binding = GetBinding(track);
        var target = Track.ObjectOf(binding) ?? SceneObject;
        if (marker is CallMarker call)
        {
            if (binding is null or Engine.SceneObject) Calls.Send(target, call.Method, call.Argument);
            else Calls.Call(binding, call.Method, call.Argument);
            return;
        }
        for (var i = 0; i < target.Components.Count; i++)
            if (target.Components[i] is IMarkerReceiver receiver) receiver.OnMarker(this, marker);
    }

    private void End()
    {
        if (!_begun) return;
        _begun = Playing = false;
        Stopped?.Invoke();
    }
}
