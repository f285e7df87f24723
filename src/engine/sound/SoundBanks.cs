using System.Runtime.InteropServices;
using System.Text.Json;

namespace Engine;

/// <summary>
/// Sound events by name, in banks that are loaded as often as they are asked for. They end on time without a sound device too. A bank is a file of JSON:
/// <code>
/// {"events": {"tap": {"recipe": "tap", "volume": "SoundVolume"}, "battle": {"recipe": "music:battle", "loop": true, "gain": -3, "volume": "MusicVolume"},
///   "quiet": {"stop": "battle", "fade": 500}, "voice": {"samples": "(16 bits each, in Base64)", "rate": 22050}},
///  "states": {"Mix": {"Popup": {"MusicVolume": -8}}, "Reverb": {"Cave": {"Echo": -6}}}}
/// </code>
/// The parameter "Echo" is how loud short sounds come back from the walls; without a state that names it they do not.
/// Recipes are assets of the family "sound:". Gains, parameters and what a state adds to them are decibels; fades are milliseconds.
/// Parameters act at once; what states add comes within a moment. An event that is posted again as it begins is heard once.
/// </summary>
public static class SoundBanks
{
    private static Banks Now => World.Current.Part<Banks>();

    /// <summary>Loads a bank, which is named like its file. The callback tells in a later frame whether it worked.</summary>
    public static void Load(string file, Action<bool> done) => Now.Load(file, done);

    /// <summary>Takes back one call of <see cref="Load"/>. After the last one the bank's events are gone; sounds that are playing go on.</summary>
    public static void Unload(string bank) => Now.Unload(bank);

    /// <summary>Pauses all sounds. Those that begin meanwhile pass unheard.</summary>
    public static bool OutputPaused
    {
        get => World.Current.Part<Mixer>().Paused;
        set => World.Current.Part<Mixer>().Paused = value;
    }

    /// <summary>Plays a sound event. Returns its number, or 0 when no loaded bank has the event.</summary>
    public static uint Post(string soundEvent, SceneObject emitter, Action? ended) => Now.Post(soundEvent, emitter, ended);
    public static void Stop(uint playing, int fadeMs) => Now.Stop(playing, fadeMs);
    public static void SetParameter(string name, float value) => Now.SetParameter(name, value);
    public static void SetState(string group, string state) => Now.SetState(group, state);
}

internal sealed class Banks
{
    private sealed record SoundEvent(string? Recipe, float[]? Samples, int Rate, string? Stops, int Fade, bool Loop, float Gain, string? Volume)
    {
        /// <summary>The sound of the event. None before it is first heard; that of a loop, which is long, is kept only while it plays.</summary>
        public AudioClip? Clip;
        public Task<AudioClip?>? Making;
    }

    private sealed class Bank
    {
        public int Uses;
        public Dictionary<string, SoundEvent>? Events;
        public readonly List<Action<bool>> Waiting = [];
    }

    private sealed record Playing(uint Id, string Name, SoundEvent Event, SceneObject Emitter, Action? Ended)
    {
        /// <summary>The playing sound. None before its clip is made, and for events that only stop others.</summary>
        public Voice? Voice;
        public bool Waits;

        public void Stop(float seconds)
        {
            Waits = false;
            Voice?.Stop(seconds);
        }
    }

    private readonly Dictionary<string, Bank> _banks = [];
    private readonly List<Playing> _playing = [];
    private readonly Dictionary<string, float> _parameters = [];
    private readonly Dictionary<string, string> _states = [];
    private readonly Dictionary<(string Group, string State, string Parameter), float> _mixes = [];
    private readonly Mixer _mixer = World.Current.Part<Mixer>();

    /// <summary>What the states add to each parameter now; it moves towards its goal step by step.</summary>
    private readonly Dictionary<string, float> _added = [];
    private readonly HashSet<string> _blended = [];
    private uint _last;

    private const string Echo = "Echo";

    /// <summary>Seconds within which the same event is heard only once: the ear would take two for one louder sound.</summary>
    private const double Together = 0.04;
    private const float DecibelsPerSecond = 30;

    public Banks() => _mixer.Moved += Tidy;

    public void Load(string file, Action<bool> done) => World.Current.Begin(() => LoadAsync(file, done));

    private async Task LoadAsync(string file, Action<bool> done)
    {
        string name = Path.GetFileNameWithoutExtension(file);
        if (!_banks.TryGetValue(name, out var bank))
            _banks[name] = bank = new Bank();
        bank.Uses++;
        bank.Waiting.Add(done);
        if (bank.Waiting.Count > 1)
            return;
        var reading = bank.Events is null ? Task.Run(() => Read(File.ReadAllBytes(file))) : null;
        // On a busy machine the file may have been read by now, but callers do not expect an answer before this method returns.
        await Task.Yield();
        if (reading is not null)
        {
            try
            {
                var (events, found) = await reading;
                bank.Events = events;
                foreach (var (key, gain) in found)
                {
                    _mixes[key] = gain;
                    if (key.Parameter != Echo)
                        _blended.Add(key.Parameter);
                }
                Balance();
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException or JsonException or InvalidOperationException or FormatException or KeyNotFoundException)
            {
                Log.Write(LogKind.Warning, $"The sounds of {file} cannot be loaded: {e.Message}");
            }
        }
        bool loaded = bank.Events is not null;
        var waiting = bank.Waiting.ToArray();
        bank.Waiting.Clear();
        if (!loaded)
            bank.Uses -= waiting.Length;
        if (bank.Uses <= 0)
            _banks.Remove(name);
        foreach (var one in waiting)
            try
            {
                one(loaded);
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
    }

    public void Unload(string name)
    {
        // A bank that is still being read is dropped after it has answered.
        if (_banks.TryGetValue(name, out var bank) && --bank.Uses <= 0 && bank.Waiting.Count == 0)
            _banks.Remove(name);
    }

    public uint Post(string name, SceneObject emitter, Action? ended)
    {
        if (emitter == null || Find(name) is not { } found)
            return 0;
        if (found.Stops is { } stops)
            foreach (var p in _playing)
                if (p.Name == stops && p.Emitter == emitter)
                    p.Stop(found.Fade / 1000f);
        var begun = new Playing(_last + 1, name, found, emitter, ended);
        if (found.Stops is null)
        {
            // A sound that takes long to make begins a little later instead of holding up the frame.
            if (found is { Recipe: { } recipe, Clip: null })
            {
                found.Making ??= Task.Run(() =>
                {
                    var clip = Recipes.Make("", "sound:" + recipe) as AudioClip;
                    if (_mixer.IsHeard)
                        clip?.Finish();
                    return clip;
                });
                begun.Waits = true;
            }
            else if (!Begin(begun))
                return 0;
        }
        _last++;
        _playing.Add(begun);
        return _last;
    }

    private bool Begin(Playing p)
    {
        p.Waits = false;
        var e = p.Event;
        e.Clip ??= e.Making is { } making ? making.Result : e.Samples is { } samples ? new AudioClip(samples, e.Rate) : Recipes.Make("", "sound:" + e.Recipe) as AudioClip;
        e.Making = null;
        if (e.Clip is not { } clip)
        {
            Log.Write(LogKind.Warning, $"The sound event {p.Name} has no sound.");
            return false;
        }
        p.Voice = (e.Loop ? null : Beginning(e)) ?? _mixer.Play(clip, Loudness(e), 1, e.Loop, 0);
        return true;
    }

    private Voice? Beginning(SoundEvent e)
    {
        foreach (var p in _playing)
            if (p.Event == e && p.Voice is { Ended: false, Age: < Together } voice && (!_mixer.Paused || voice.BeganUnheard))
                return voice;
        return null;
    }

    public void Stop(uint id, int fadeMs)
    {
        foreach (var p in _playing)
            if (p.Id == id)
                p.Stop(fadeMs / 1000f);
    }

    public void SetParameter(string name, float value)
    {
        _parameters[name] = value;
        Balance();
    }

    public void SetState(string group, string state)
    {
        _states[group] = state;
        Balance();
    }

    private SoundEvent? Find(string name)
    {
        foreach (var bank in _banks.Values)
            if (bank.Events is { } events && events.TryGetValue(name, out var found))
                return found;
        return null;
    }

    private float Loudness(SoundEvent e)
    {
        float gain = e.Gain;
        if (e.Volume is { } parameter)
            gain += _parameters.GetValueOrDefault(parameter) + _added.GetValueOrDefault(parameter);
        return gain <= -80 ? 0 : MathF.Pow(10, gain / 20);
    }

    private void Balance()
    {
        foreach (var p in _playing)
            p.Voice?.Gain = Loudness(p.Event);
        float? echo = null;
        foreach (var (group, state) in _states)
            if (_mixes.TryGetValue((group, state, Echo), out float gain))
                echo = (echo ?? _parameters.GetValueOrDefault(Echo)) + gain;
        _mixer.Echo = echo is > -80 and var heard ? MathF.Pow(10, heard / 20) : 0;
    }

    /// <summary>Moves the parameters towards what the states ask for: a sudden change of everything would sound like a fault.</summary>
    private void Blend()
    {
        bool changed = false;
        foreach (string parameter in _blended)
        {
            float to = 0, from = _added.GetValueOrDefault(parameter), step = DecibelsPerSecond * Clock.RealDelta;
            foreach (var (group, state) in _states)
                to += _mixes.GetValueOrDefault((group, state, parameter));
            if (from == to)
                continue;
            _added[parameter] = from + Math.Clamp(to - from, -step, step);
            changed = true;
        }
        if (changed)
            Balance();
    }

    private void Tidy()
    {
        Blend();
        for (int i = 0; i < _playing.Count; i++)
        {
            var p = _playing[i];
            if (p.Emitter == null)
                p.Stop(0);
            if (p.Waits && (p.Event.Clip is not null || p.Event.Making is not { IsCompleted: false }))
                Begin(p);
            if (p.Waits || p.Voice is { Ended: false })
                continue;
            _playing.RemoveAt(i--);
            if (p.Event is { Loop: true, Recipe: not null } && !_playing.Exists(other => other.Event == p.Event))
                p.Event.Clip = null;
            try
            {
                p.Ended?.Invoke();
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
    }

    private static (Dictionary<string, SoundEvent>, List<((string Group, string State, string Parameter), float)>) Read(byte[] file)
    {
        using var json = JsonDocument.Parse(file);
        var events = new Dictionary<string, SoundEvent>();
        foreach (var e in json.RootElement.GetProperty("events").EnumerateObject())
        {
            string? Text(string name) => e.Value.TryGetProperty(name, out var v) ? v.GetString() : null;
            float Number(string name, float or) => e.Value.TryGetProperty(name, out var v) ? v.GetSingle() : or;
            float[]? samples = e.Value.TryGetProperty("samples", out var data) ? [.. MemoryMarshal.Cast<byte, short>(data.GetBytesFromBase64()).ToArray().Select(s => s / 32768f)] : null;
            events[e.Name] = new SoundEvent(Text("recipe"), samples, Math.Max(1000, (int)Number("rate", 22050)), Text("stop"), (int)Number("fade", 0),
                e.Value.TryGetProperty("loop", out var loop) && loop.GetBoolean(), Number("gain", 0), Text("volume"));
        }
        var found = new List<((string Group, string State, string Parameter), float)>();
        if (json.RootElement.TryGetProperty("states", out var groups))
            foreach (var group in groups.EnumerateObject())
                foreach (var state in group.Value.EnumerateObject())
                    foreach (var parameter in state.Value.EnumerateObject())
                        found.Add(((group.Name, state.Name, parameter.Name), parameter.Value.GetSingle()));
        return (events, found);
    }
}
