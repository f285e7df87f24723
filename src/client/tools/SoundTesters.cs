using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>Lets whoever makes sounds hear them as the game posts them, without playing. It loads banks by itself, whatever else uses them.</summary>
public sealed class WwiseEventTester : Behaviour
{
    private readonly List<string> _loadedBankNames = [];

    /// <summary>What can be heard now.</summary>
    private readonly Dictionary<string, uint> _playing = [];
    private Routine? _sequence;

    /// <summary>Between the events of a sequence.</summary>
    public float SequenceInterval { get; set; } = 1;

    public void LoadBanks(IEnumerable<string> banksToLoad)
    {
        foreach (var bank in banksToLoad)
        {
            SoundBanks.Load(WwiseUtils.GetPathOfBank(bank), static _ => { });
            _loadedBankNames.Add(bank);
        }
    }

    /// <summary>Once more ends what is still heard.</summary>
    public void PostEvent(string soundEvent)
    {
        if (_playing.Remove(soundEvent, out var known))
        {
            SoundBanks.Stop(known, 0);
            return;
        }
        uint playing = 0;
        playing = SoundBanks.Post(soundEvent, SceneObject, () =>
        {
            if (_playing.GetValueOrDefault(soundEvent) == playing) _playing.Remove(soundEvent);
        });
        if (playing != 0) _playing[soundEvent] = playing;
    }

    public void PostEventSequence(IReadOnlyList<string> eventSequenceToPost)
    {
        StopPosting();
        _sequence = Run(PostEventSequenceRoutine(eventSequenceToPost));
    }

    /// <summary>What has begun goes on.</summary>
    public void StopPosting()
    {
        Stop(_sequence);
        _sequence = null;
    }

    protected override void OnDestroyed() => _loadedBankNames.ForEach(SoundBanks.Unload);

    private IEnumerator PostEventSequenceRoutine(IReadOnlyList<string> events)
    {
        foreach (var soundEvent in events)
        {
            if (!_playing.ContainsKey(soundEvent)) PostEvent(soundEvent);
            yield return new WaitSeconds(SequenceInterval);
        }
    }
}
