using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>Plays sounds for sound designers as the game posts them, but without a game. It loads the banks itself, whether the game uses them or not.</summary>
public sealed class WwiseEventTester : Behaviour
{
    private readonly List<string> _loadedBankNames = [];

    /// <summary>The sounds that are playing.</summary>
    private readonly List<(string Event, uint Id)> _playing = [];

    public IReadOnlyList<string> banksToLoad = [], eventSequenceToPost = [];
    public string eventToPost = "";

    /// <summary>The seconds between the events of a sequence.</summary>
    public float sequenceInterval = 1;

    public void LoadBanks()
    {
        foreach (var bank in banksToLoad)
        {
            SoundBanks.Load(WwiseUtils.GetPathOfBank(bank), static _ => { });
            _loadedBankNames.Add(bank);
            Log($"load bank {bank}");
        }
    }

    public void UnloadBanks()
    {
        foreach (var bank in _loadedBankNames)
        {
            SoundBanks.Unload(bank);
            Log($"unload bank {bank}");
        }
        _loadedBankNames.Clear();
    }

    public void PostSingleEvent() => PostEvent(eventToPost);

    public void PostEvent(string soundEvent)
    {
        Log($"post {soundEvent}");
        uint playing = 0;
        playing = SoundBanks.Post(soundEvent, SceneObject, () => _playing.RemoveAll(it => it.Id == playing));
        if (playing != 0) _playing.Add((soundEvent, playing));
    }

    /// <returns>Whether the event was playing.</returns>
    public bool StopEvent(string soundEvent)
    {
        foreach (var (name, playing) in _playing)
            if (name == soundEvent) SoundBanks.Stop(playing, 0);
        return _playing.RemoveAll(it => it.Event == soundEvent) > 0;
    }

    public void PostEventSequence() => Run(PostEventSequenceRoutine());

    /// <summary>Stops a sequence. Sounds that have begun play to their end.</summary>
    public void StopPosting() => StopAll();

    protected override void OnDestroyed() => UnloadBanks();

    private IEnumerator PostEventSequenceRoutine()
    {
        foreach (var soundEvent in eventSequenceToPost)
        {
            PostEvent(soundEvent);
            yield return new WaitSeconds(sequenceInterval);
        }
    }

    private static void Log(string message) => Engine.Log.Write(LogKind.Log, $"WwiseEventTester: {message}");
}

/// <summary>Sets a number on which sounds depend, such as a volume.</summary>
public sealed class WwiseRtpcTester : Behaviour
{
    public string rtpc = "";
    public float value;

    public void ApplyValue()
    {
        Log.Write(LogKind.Log, $"Set RTPC {rtpc} {value}");
        SoundBanks.SetParameter(rtpc, value);
    }
}

/// <summary>Sets a state, or several one after the other.</summary>
public sealed class WwiseStateTester : Behaviour
{
    public (string Group, string Name) state;
    public IReadOnlyList<(string Group, string Name)> statesToCycle = [];
    private int _currentStateIndex;

    public void SetState() => SetWwiseState(state);

    public void SetWwiseState((string Group, string Name) state)
    {
        SoundBanks.SetState(state.Group, state.Name);
        Log.Write(LogKind.Log, $"WwiseStateTester setting state: {state.Name}");
    }

    public void CycleThroughStates()
    {
        if (statesToCycle.Count == 0) return;
        SetWwiseState(statesToCycle[_currentStateIndex]);
        _currentStateIndex = (_currentStateIndex + 1) % statesToCycle.Count;
    }
}
