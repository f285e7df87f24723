/*
 * Starts and stops sound events and loads the banks of the active contexts through a
 * WwiseSoundBankManager. Until InitAsync has received that manager, bank requests wait in
 * _untilReady and directly posted events in _queuedEvents. Post gives each event its own scene
 * object and records it in _playingEvents; if the bank is still loading, the event is queued
 * instead. OnFrame then removes ended events, retries the queued ones, carries out postponed
 * unloading and sets the mix. Ambience and stingers hold their bank only for as long as they need
 * it.
 */
using System.Collections;
using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>Plays the events of the sound banks, knows the running ones, and loads the banks for each part of the game.</summary>
public sealed class WwiseSoundManager : Behaviour
{
    private const string MixGroup = "Mix", ReverbGroup = "Reverb", SoundVolume = "SoundVolume", MusicVolume = "MusicVolume";
    private const string DefaultMix = "Normal", DefaultReverb = "None";
    /// <summary>
    /// Fade-out times for StopPlaying, in milliseconds. Ambience takes longer to fade than music
    /// and effects.
    /// </summary>
    private const int FadeMs = 100, AmbienceFadeMs = 500;

    /// <summary>The delay before a bank is unloaded, because the next part of the game often needs the same ones.</summary>
    private const float SecondsBeforeUnloading = 0.1f;

    /// <summary>
    /// Ended events stay in this list until the next OnFrame. So an event may end while a loop
    /// walks the list, without changing it.
    /// </summary>
    private readonly List<PlayingEvent> _playingEvents = [];
    private readonly List<QueuedEvent> _queuedEvents = [];
    private readonly List<SoundContext> _activeSoundContexts = [];
    private readonly SoundContexts _soundContexts = SoundContexts.Default;
    /// <summary>
    /// Kept in the order of the requests, so a load that was asked for before an unload also runs
    /// before it.
    /// </summary>
    private readonly List<Action> _untilReady = [];
    /// <summary>
    /// The names last requested, used to ignore repeated requests. Music and ambience are cleared
    /// by StopPlaying, not when an event ends by itself.
    /// </summary>
    private string? _currentMixState, _currentAmbience, _currentMusic;

    internal WwiseSoundBankManager? soundBankManager { get; private set; }
    internal string defaultReverbState => DefaultReverb;
    internal string? currentReverbState { get; private set; }

    /// <summary>
    /// WaitingForBank is empty if the event came before the manager existed. No bank has that name,
    /// so such an event is posted in the first frame after the start.
    /// </summary>
    private sealed record QueuedEvent(string WEvent, SoundCategory Category, string WaitingForBank, string? StopEvent, Action? OnEnded);

    /// <summary>An event that is playing or has been played.</summary>
    public sealed class PlayingEvent(string wEvent, string? stopEvent, SceneObject target, SoundCategory category)
    {
        public readonly string wEvent = wEvent;
        public readonly string? stopEvent = stopEvent;
        public readonly SceneObject target = target;
        public readonly SoundCategory category = category;
        /// <summary>
        /// Stays 0 until SoundBanks.Post has returned, because the object has to exist first to
        /// supply the end callback.
        /// </summary>
        internal uint Id;

        /// <summary>
        /// True from the beginning, before the event is posted. Post only ever sets it to false, so
        /// an end reported early is not overwritten.
        /// </summary>
        public bool isPlaying { get; internal set; } = true;
        public event Action? onEnded;

        internal void OnEndOfEvent()
        {
            // The flag is cleared before the handlers run, so they already see the event as ended.
            // The emitter is destroyed last.
            isPlaying = false;
            onEnded?.Invoke();
            if (!Globals.ApplicationQuit && target != null) EngineObject.Destroy(target);
        }
    }

    /// <param name="onDone">Called with whether sounds have to be downloaded again.</param>
    public void InitAsync(SoundBanksInBuild soundBanksInBuild, Action<bool> onDone) => WwiseSoundBankManager.CreateAsync(soundBanksInBuild, (manager, isAnythingDeleted) =>
    {
        // The index arrives in a later frame, and this object can be destroyed by then. In that
        // case nothing is set and onDone is not called.
        if (this == null) return;
        // From here on IsReady is true, so the calls below run at once instead of being postponed.
        // The Init bank is requested before those of any context.
        soundBankManager = manager;
        LoadBank(WwiseUtils.InitBank);
        EnterContext(SoundContext.Splash);
        SetMixState(DefaultMix);
        // Applies a state that was requested before the start, or the default if there was none.
        SetReverbState(currentReverbState);
        // Actions that call WhenReady again run directly, because the manager is set. So the list
        // doesn't grow while it is walked.
        foreach (var action in _untilReady) action();
        _untilReady.Clear();
        onDone(isAnythingDeleted);
    });

    public bool IsReady() => soundBankManager != null;

    public void EnterBaseContext()
    {
        if (!IsReady())
        {
            Log("WwiseSoundManager.InitAfterSplash called before ready", LogLevel.Error);
            return;
        }
        Log("InitAfterSplash", LogLevel.Info);
        // The Splash banks are released only after a delay, while the new ones are requested at
        // once. A bank that both contexts use goes from one user to two and back to one, and is
        // not loaded again.
        ExitContext(SoundContext.Splash);
        EnterContext(SoundContext.Always);
    }

    public bool IsInContext(SoundContext context) => _activeSoundContexts.Contains(context);

    /// <param name="doneCallback">Called when all sounds of the context are loaded.</param>
    public void EnterContext(SoundContext context, Action<bool>? doneCallback = null)
    {
        if (IsInContext(context))
        {
            Log($"[Wwise] Enter context, but already in sound context: {context}", LogLevel.Warning);
            doneCallback?.Invoke(true);
            return;
        }
        // The context is entered even if it turns out to be undefined, so that IsInContext and a
        // later ExitContext agree with the caller.
        _activeSoundContexts.Add(context);
        if (_soundContexts.GetContext(context) is { } config) LoadBanks(config.banks, doneCallback);
        else
        {
            Log($"[Wwise] Sound context not defined: {context}", LogLevel.Error);
            doneCallback?.Invoke(false);
        }
    }

    public void ExitContext(SoundContext context)
    {
        // The context ends at once, also for the choice of the mix. Only the release of its banks
        // is delayed.
        if (!_activeSoundContexts.Remove(context)) Log($"[Wwise] Exit context, but not currently in sound context: {context}", LogLevel.Warning);
        else if (_soundContexts.GetContext(context) is not { } config) Log($"[Wwise] Sound context not defined: {context}", LogLevel.Error);
        else if (config.banks.Count > 0) WhenReady(() => Run(Unload(config.banks)));
    }

    public void SetMixState(string? state)
    {
        // UpdateMixState calls this in each frame, so an unchanged state must not be sent again.
        if (string.IsNullOrEmpty(state) || state == _currentMixState) return;
        SoundBanks.SetState(MixGroup, state);
        _currentMixState = state;
    }

    /// <summary>Sets the echo of the present place.</summary>
    /// <param name="state">Null for places without an echo.</param>
    public void SetReverbState(string? state)
    {
        currentReverbState = string.IsNullOrEmpty(state) ? defaultReverbState : state;
        SoundBanks.SetState(ReverbGroup, currentReverbState);
        Log($"[Wwise] Set reverb state: {currentReverbState}", LogLevel.Info);
    }

    /// <summary>The volume in decibels.</summary>
    public void SetSoundVolume(float value) => SoundBanks.SetParameter(SoundVolume, value);
    public void SetMusicVolume(float value) => SoundBanks.SetParameter(MusicVolume, value);

    /// <summary>Plays an event. Returns null if it doesn't start now; if its bank is still loading, it starts later.</summary>
    /// <param name="playedWwiseEvents">Gets the event that was started, so that the caller can stop it.</param>
    public PlayingEvent? PostWwiseEvent(string? wwiseEvent, SoundCategory category, List<PlayingEvent>? playedWwiseEvents = null, string? stopEvent = null, bool validateBankLoaded = false) =>
        Post(wwiseEvent, category, playedWwiseEvents, stopEvent, validateBankLoaded, null);

    /// <summary>Plays a rare event, whose bank is loaded only for that time.</summary>
    public void PostWwiseEventAutomaticLoadUnload(string? wwiseEvent, SoundCategory category)
    {
        if (string.IsNullOrEmpty(wwiseEvent)) Log("Tried to post invalid wwise event", LogLevel.Warning);
        else WhenReady(() =>
        {
            // The name is looked up once and kept for Release, so that loading and unloading
            // concern the same bank.
            var bank = soundBankManager!.GetBankForEvent(wwiseEvent);
            soundBankManager.LoadBank(bank, isLoaded =>
            {
                if (!isLoaded) return;
                // If another background sound was requested meanwhile, both would play together.
                if (category == SoundCategory.Ambience && _currentAmbience != wwiseEvent) Release();
                else Post(wwiseEvent, category, null, null, false, Release);
            });

            // Passed to Post as onEnded, so the bank is given back when the event ends, can't be
            // started, or is dropped from the queue.
            void Release() => soundBankManager.UnloadBank(bank);
        });
    }

    public void PlayStinger(string? stinger) => PostWwiseEventAutomaticLoadUnload(stinger, SoundCategory.Effect);
    public void PlaySfx(string? sfx, List<PlayingEvent>? playedWwiseEvents = null) => PostWwiseEvent(sfx, SoundCategory.Effect, playedWwiseEvents);
    public void PlaySfx(StoppableSound sfx, List<PlayingEvent>? playedWwiseEvents, bool validateBankLoaded) => PostWwiseEvent(sfx.play, SoundCategory.Effect, playedWwiseEvents, sfx.stop, validateBankLoaded);

    public void PlayAmbience(string? ambience)
    {
        if (string.IsNullOrEmpty(ambience) || ambience == _currentAmbience) return;
        // StopPlaying clears _currentAmbience, so the new name has to be set after it. It also has
        // to be set before the event is posted, because the callback of the bank compares it and
        // can run at once.
        StopPlaying(SoundCategory.Ambience);
        _currentAmbience = ambience;
        PostWwiseEventAutomaticLoadUnload(ambience, SoundCategory.Ambience);
    }

    public void PlayMusic(string? music)
    {
        if (string.IsNullOrEmpty(music) || music == _currentMusic) return;
        StopPlaying(SoundCategory.Music);
        PostWwiseEvent(music, SoundCategory.Music);
        // Set last, because StopPlaying clears the name.
        _currentMusic = music;
    }

    /// <summary>Starts the music from its beginning, even if it is already playing.</summary>
    public void PlayMusic(StoppableSound? music)
    {
        if (music == null) return;
        // This clears the remembered name and no new one is set, so a following PlayMusic with a
        // name starts in any case.
        StopPlaying(SoundCategory.Music);
        PostWwiseEvent(music.play, SoundCategory.Music, null, music.stop);
    }

    public void StopPlaying(SoundCategory category)
    {
        // Without this, a request for the same name would be ignored after the stop.
        if (category == SoundCategory.Ambience) _currentAmbience = null;
        else if (category == SoundCategory.Music) _currentMusic = null;
        // Waiting events are removed, so that they don't start later.
        if (category != SoundCategory.Effect) _queuedEvents.RemoveAll(it => Drop(it, category));
        foreach (var it in _playingEvents)
        {
            if (it.category != category) continue;
            if (category == SoundCategory.Ambience) Log($"soundcategory == ambience, fadeout set to {AmbienceFadeMs}", LogLevel.Info);
            StopSound(it, category == SoundCategory.Ambience ? AmbienceFadeMs : FadeMs, false);
        }
    }

    public void StopSound(PlayingEvent it, int fadeoutMs, bool validateBankLoaded)
    {
        if (!it.isPlaying) return;
        if (!string.IsNullOrEmpty(it.stopEvent))
        {
            // The stop event is posted on the emitter of the playing one. If it starts, it takes
            // care of the ending; if it gives 0 or its bank is missing, the sound is stopped by
            // its id below.
            if (ValidateBankLoaded(it.stopEvent, validateBankLoaded) && SoundBanks.Post(it.stopEvent, it.target, null) != 0) return;
        }
        // The bank may have been unloaded before the event has ended.
        if (ValidateBankLoaded(it.wEvent, validateBankLoaded)) SoundBanks.Stop(it.Id, fadeoutMs);
    }

    /// <summary>
    /// Stops all running events with this name, not just the latest.
    /// </summary>
    public void StopSound(string? wwiseEvent, int fadeoutMs, bool validateBankLoaded = false)
    {
        foreach (var it in _playingEvents)
            if (it.wEvent == wwiseEvent) StopSound(it, fadeoutMs, validateBankLoaded);
    }

    /// <summary>
    /// Only the play name is needed for the search. The stop event is taken from what was recorded
    /// when the sound was started.
    /// </summary>
    public void StopSound(StoppableSound stoppableSound, int fadeoutMs, bool validateBankLoaded) => StopSound(stoppableSound.play, fadeoutMs, validateBankLoaded);

    /// <summary>
    /// Without validation this is true in any case. With it, the result is false before the start
    /// and for an unknown event, whose placeholder bank has no users.
    /// </summary>
    public bool ValidateBankLoaded(string wwiseEvent, bool validate) => !validate || soundBankManager?.GetBankForEvent(wwiseEvent) is { } bank && soundBankManager.IsBankLoaded(bank);
    public bool IsEventPlaying(string wwiseEvent) => GetPlayingEvent(wwiseEvent) != null;
    /// <summary>
    /// Can return an event that has just ended, because the list is tidied in OnFrame. Its
    /// isPlaying tells the difference.
    /// </summary>
    public PlayingEvent? GetPlayingEvent(string wwiseEvent) => _playingEvents.Find(it => it.wEvent == wwiseEvent);
    public int GetNumPlayingEvents() => _playingEvents.Count;

    /// <summary>Loads a bank. The caller has to unload it.</summary>
    public void LoadBank(string? bank, Action<bool>? doneCallback = null) => WhenReady(() => soundBankManager!.LoadBank(bank, doneCallback));
    public void LoadBanks(IReadOnlyList<string>? banks, Action<bool>? doneCallback = null) => WhenReady(() => soundBankManager!.LoadBanks(banks, doneCallback));
    public void UnloadBank(string? bank) => WhenReady(() => soundBankManager!.UnloadBank(bank));

    /// <summary>Called when a phone call begins or ends.</summary>
    public bool OnIosInterruption(bool begins)
    {
        Log($"[Wwise] Enter interruption: {begins}", LogLevel.Info);
        soundBankManager?.Interrupt(begins);
        return true;
    }

    protected override void OnFrame()
    {
        if (soundBankManager == null) return;
        // Runs backwards, so that removing an entry doesn't shift those still to be visited.
        for (var i = _playingEvents.Count - 1; i >= 0; i--)
            if (!_playingEvents[i].isPlaying) _playingEvents.RemoveAt(i);
        PostQueued();
        soundBankManager.Update();
        UpdateMixState();
    }

    private void PostQueued()
    {
        for (var i = 0; i < _queuedEvents.Count; i++)
        {
            var it = _queuedEvents[i];
            if (soundBankManager!.IsLoadingBank(it.WaitingForBank)) continue;
            // The index steps back because the next entry moves into the free place. Post may
            // append the event again if its bank is loading; the loop reaches that entry too and
            // skips it.
            _queuedEvents.RemoveAt(i--);
            Log($"[Wwise] Posting queued event, because bank has finished loading: {it.WEvent}", LogLevel.Info);
            // The code that has requested the event may be gone by now, and the bank with it.
            Post(it.WEvent, it.Category, null, it.StopEvent, validateBankLoaded: it.WaitingForBank.Length > 0, it.OnEnded);
        }
    }

    /// <summary>Sets the mix, which is determined by the first active context in the list.</summary>
    private void UpdateMixState()
    {
        // The order of the configured contexts decides, not the order in which they were entered.
        // If no active context names a mix, the last one stays.
        foreach (var config in _soundContexts.contexts)
        {
            if (string.IsNullOrEmpty(config.mixState) || !IsInContext(config.context)) continue;
            SetMixState(config.mixState);
            return;
        }
    }

    /// <summary>
    /// Whatever happens, onEnded must not get lost: it is called at once if the event can't be
    /// started, kept with a queued event, or attached to a playing one. Callers use it to give back
    /// their bank.
    /// </summary>
    private PlayingEvent? Post(string? wwiseEvent, SoundCategory category, List<PlayingEvent>? playedWwiseEvents, string? stopEvent, bool validateBankLoaded, Action? onEnded)
    {
        if (string.IsNullOrEmpty(wwiseEvent))
        {
            Log("Tried to post invalid wwise event", LogLevel.Warning);
            onEnded?.Invoke();
            return null;
        }
        if (soundBankManager == null)
        {
            _queuedEvents.Add(new(wwiseEvent, category, "", stopEvent, onEnded));
            return null;
        }
        if (!ValidateBankLoaded(wwiseEvent, validateBankLoaded))
        {
            Log($"Tried to post wwise event: {wwiseEvent}, but the bank containing it was not loaded", LogLevel.Info);
            onEnded?.Invoke();
            return null;
        }
        SceneObject emitter = new(wwiseEvent);
        // The emitter is a child of this object, so each event can be stopped and removed on its
        // own.
        emitter.Transform.SetParent(Transform, false);
        PlayingEvent it = new(wwiseEvent, stopEvent, emitter, category);
        it.Id = SoundBanks.Post(wwiseEvent, emitter, it.OnEndOfEvent);
        // An id of 0 means that the event was not started.
        if (it.Id != 0)
        {
            if (onEnded != null) it.onEnded += onEnded;
            _playingEvents.Add(it);
            playedWwiseEvents?.Add(it);
            return it;
        }
        it.isPlaying = false;
        EngineObject.Destroy(emitter);
        // A bank that is still loading explains the failure, so the event is tried again later.
        // Any other failure is final.
        if (soundBankManager.GetBankForEvent(wwiseEvent) is { } bank && soundBankManager.IsLoadingBank(bank)) _queuedEvents.Add(new(wwiseEvent, category, bank, stopEvent, onEnded));
        else
        {
            Log($"[Wwise] Failed to play wwise event: {wwiseEvent} (in bank: {soundBankManager.GetBankForEvent(wwiseEvent)})", LogLevel.Warning);
            onEnded?.Invoke();
        }
        return null;
    }

    private static bool Drop(QueuedEvent it, SoundCategory category)
    {
        if (it.Category != category) return false;
        // The request ends here without having been played, so whoever waits for its end has to be
        // told, for example to release a bank.
        it.OnEnded?.Invoke();
        return true;
    }

    private IEnumerator Unload(IReadOnlyList<string> banks)
    {
        yield return new WaitSeconds(SecondsBeforeUnloading, realTime: true);
        // Each call gives back one use, so banks that another context has requested meanwhile stay
        // loaded.
        foreach (var bank in banks) UnloadBank(bank);
    }

    private void WhenReady(Action action)
    {
        if (IsReady()) action();
        else _untilReady.Add(action);
    }

    private static void Log(string message, LogLevel level) => KalnViewLogger.Log(message, LogTopic.Audio, level);
}
