#nullable disable annotations
using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>One moment that sounds.</summary>
public sealed class SoundEvent : Asset
{
    public string wwiseEvent;
}

/// <summary>What the player is doing, which decides what is heard.</summary>
public enum SoundContext
{
    Splash = 0,
    Always = 1,
    Shop = 2,
    SummonPopup = 3,
    SummonSequence = 4,
    Collection = 5,
    Quest = 6,
    Campaign = 7,
    GuildBoss = 8,
    Battle = 9,
    ChestOpening = 10,
    HeroDetails = 11,
    Guilds = 12,
    Loading = 13,
    Popup = 14,
    ActiveBattle = 15,
    DialoguePopup = 16,
    HeroSequence = 17,
    Home = 18,
    PowerLevelUp = 19,
    OnslaughtBattle = 20,
    SeasonEnd = 21,
    SalvageRunBattle = 22,
    LegendaryEventBattle = 23,
    GuildWarsWarView = 24,
}

public enum SoundCategory { Effect = 0, Music = 1, Ambience = 2 }

/// <summary>A sound that can be ended.</summary>
public sealed class StoppableSound
{
    public SoundEvent soundEvent;
}

/// <summary>Plays a sound from a template.</summary>
public sealed class PlaySoundEffect : Behaviour
{
    [FromView] public StoppableSound Sound = new();
}

/// <summary>
/// The one player of all sounds; what happens has a method. Events are found in the banks of content/audio, which are loaded when a battle begins.
/// </summary>
public partial class SoundPlayer
{
    private const int FadeMs = 800;

    /// <summary>Blows that fall at once sound like one.</summary>
    private const float BetweenHits = 0.06f;
    private static readonly Dictionary<SoundContext, string[]> _banks = new()
    {
        [SoundContext.Battle] = ["battle", "abilities", "general", "jingles", "music", "ambience"],
        [SoundContext.Home] = ["general", "jingles", "summoning", "music", "ambience"],
    };

    private readonly HashSet<SoundContext> _contexts = [];
    private readonly Dictionary<SoundCategory, (string Event, uint Playing)> _loops = [];
    private readonly List<KalnBasePopup> showingPopups = [];
    private SceneObject _emitter;
    private Boards.Theme _currentTheme;
    private float _lastHit = float.MinValue;

    private const float MAX_SOUND_POSSIBLE = 0, MIN_SOUND_POSSIBLE = -80;
    private Settings settings;

    /// <summary>None until the application has made one.</summary>
    public static SoundPlayer Instance => Globals.Get()?.soundPlayer;

    public virtual void OnEnterContext(SoundContext context)
    {
        if (!_contexts.Add(context) || !_banks.TryGetValue(context, out var banks)) return;
        foreach (var bank in banks) SoundBanks.Load(SoundFiles.Of(bank), loaded =>
        {
            // What was asked for meanwhile begins now.
            if (!loaded) return;
            foreach (var (category, (name, playing)) in _loops.ToArray())
            {
                if (playing == 0) Loop(category, name);
            }
        });
    }

    public virtual void OnExitContext(SoundContext context)
    {
        if (!_contexts.Remove(context) || !_banks.TryGetValue(context, out var banks)) return;
        StopPlaying(SoundCategory.Music);
        StopPlaying(SoundCategory.Ambience);
        foreach (var bank in banks) SoundBanks.Unload(bank);
    }

    public virtual void StopPlaying(SoundCategory category)
    {
        if (_loops.Remove(category, out var loop)) SoundBanks.Stop(loop.Playing, FadeMs);
    }

    /// <summary>Everything is as loud as the player wants it from now on.</summary>
    public void InitSettings(Settings settings)
    {
        this.settings = settings;
        ChangeSoundVolume(settings.GetSoundVolume());
        ChangeMusicVolume(settings.GetMusicVolume());
    }

    /// <summary>From -80, which is silence, to 0.</summary>
    public float GetSoundVolume() => settings.GetSoundVolume();
    public float GetMusicVolume() => settings.GetMusicVolume();
    public bool IsSoundOff() => GetSoundVolume() == MIN_SOUND_POSSIBLE;
    public bool IsMusicOff() => GetMusicVolume() == MIN_SOUND_POSSIBLE;

    public void SetSoundVolume(float value)
    {
        settings.SetSoundVolume(value);
        ChangeSoundVolume(value);
    }

    public void SetMusicVolume(float value)
    {
        settings.SetMusicVolume(value);
        ChangeMusicVolume(value);
    }

    public virtual void ChangeSoundVolume(float value) => SoundBanks.SetParameter("SoundVolume", LinearToDecibel(value));
    public virtual void ChangeMusicVolume(float value) => SoundBanks.SetParameter("MusicVolume", LinearToDecibel(value));

    /// <summary>Sliders move evenly, ears do not.</summary>
    public static float LinearToDecibel(float value)
    {
        var share = (value - MIN_SOUND_POSSIBLE) / (MAX_SOUND_POSSIBLE - MIN_SOUND_POSSIBLE);
        return share > 0 ? 12 * MathF.Log(share) : MIN_SOUND_POSSIBLE;
    }

    /// <summary>The board whose steps are heard.</summary>
    public void SetCurrentTheme(Boards.Theme theme) => _currentTheme = theme;

    /// <summary>What the place gives back of each sound; as it was when there is none.</summary>
    public virtual void SetReverbState(string state)
    {
        if (!string.IsNullOrEmpty(state)) SoundBanks.SetState("Reverb", state);
    }

    public virtual void PlayMusic(SoundEvent soundEvent) => Play(SoundCategory.Music, soundEvent?.wwiseEvent);
    public virtual void PlayAmbience(SoundEvent soundEvent) => Play(SoundCategory.Ambience, soundEvent?.wwiseEvent);
    public virtual void PlaySfx(SoundEvent soundEvent) => Post(soundEvent?.wwiseEvent);
    public void PlaySfx(StoppableSound sound) => PlaySfx(sound?.soundEvent);

    public virtual void OnPopupOpen(bool playSound)
    {
        if (playSound) Post("popupOpen");
    }

    public virtual void OnPopupClose(bool playSound)
    {
        if (playSound) Post("popupClose");
    }

    /// <summary>The context of popups holds from the first one to the last.</summary>
    public void OnPopupShow(KalnBasePopup popup)
    {
        // Some have gone with their scene.
        showingPopups.RemoveAll(it => it == null || it == popup);
        showingPopups.Add(popup);
        OnEnterContext(SoundContext.Popup);
    }

    public void OnPopupHide(KalnBasePopup popup)
    {
        showingPopups.RemoveAll(it => it == null || it == popup);
        if (showingPopups.Count == 0) OnExitContext(SoundContext.Popup);
    }

    /// <summary>What is heard in all menus.</summary>
    public virtual void OnEnterMenus()
    {
        OnEnterContext(SoundContext.Home);
        Play(SoundCategory.Ambience, "ambienceHome");
        Play(SoundCategory.Music, "musicMap");
    }

    public virtual void OnLeaveMenus() => OnExitContext(SoundContext.Home);

    public virtual void OnUnitDeploy() => Post("unitDeploy");
    public virtual void OnUnitRemoved() => Post("unitRemove");
    public virtual void OnUnitSelected() => Post("unitSelected");
    public virtual void OnUnitDeselected() => Post("unitDeselected");

    /// <summary>Somebody lost health, armour or a part of a shield.</summary>
    public virtual void OnUnitHit()
    {
        if (Clock.Now - _lastHit < BetweenHits) return;
        _lastHit = Clock.Now;
        Post("unitHit");
    }

    public virtual void OnUnitKilled() => Post("unitKilled");

    // Silent: other sounds tell of them already.
    public virtual void OnOnslaughtSpawnEnemyInCastle() { }
    public virtual void OnOnslaughtClearedWave() { }
    public virtual void OnOnslaughtDraftMenuOpen() { }

    public virtual void OnBlock() => Post("blockSFX");
    public virtual void OnCrit() => Post("critSFX");
    public virtual void OnGuildBossTurnCounter() => Post("guildBossTurnCounter");
    public virtual void OnBattleEndBombardmentAlert() => Post("battleEndBombardmentAlert");
    public virtual void OnOnslaughtNewWave() => Post("onslaughtNewWave");
    public virtual void OnTreasureBeachNewWave() => Post("treasureBeachNewWave");
    public virtual void OnTreasureBeachLootFlying() => Post("treasureBeachLootFlying");
    public virtual void OnTreasureBeachLootBagAnimation() => Post("treasureBeachLootBagAnimation");
    public virtual void OnVictoryStar() => Post("victoryStar");

    /// <param name="star">From 0 to 2.</param>
    public virtual void OnCampaignScreenVictoryStar(int star) => Post($"campaignVictoryStar{star + 1}");
    public virtual void OnCampaignUnlocked() => Post("campaignUnlockedStinger");
    public virtual void OnBattleEndReward() => Post("battleEndReward");
    public virtual void OnRaid() => Post("raidJingle");
    public virtual void OnRaidShort() => Post("raidShortJingle");
    public virtual void OnHeroLevelUp() => Post("heroLevelUpJingle");
    public virtual void OnMeterFilledUp() => Post("meterFilledUp");
    public virtual void OnMeterFinishedFilling() => Post("meterFinished");
    public virtual void PlayWinMusic() => Play(SoundCategory.Music, "musicWin");

    /// <summary>There is one for each number of stars from 1 to 3, and none for others.</summary>
    public virtual void PlayWinJingle(int stars)
    {
        if (stars is >= 1 and <= 3) Post(stars == 1 ? "winJingle1Star" : $"winJingle{stars}Stars");
    }

    /// <summary>With the music of a defeat.</summary>
    public virtual void PlayLoseJingle()
    {
        Post("loseJingle");
        Play(SoundCategory.Music, "musicLose");
    }

    public virtual void OnOverkill(SoundEvent overkillSound) => PlaySfx(overkillSound);
    public virtual void OnEnterTile(UnitMovementType movementType, int style, int variation, string tileId) =>
        PlaySfx(SoundThemeSetup.Default.GetUnitMovementSound(movementType, style, tileId, variation, _currentTheme));

    private void Play(SoundCategory category, string name)
    {
        if (string.IsNullOrEmpty(name) || _loops.TryGetValue(category, out var now) && now.Event == name) return;
        StopPlaying(category);
        Loop(category, name);
    }

    private void Loop(SoundCategory category, string name) => _loops[category] = (name, Post(name));

    private uint Post(string name)
    {
        if (string.IsNullOrEmpty(name)) return 0;
        if (_emitter == null) _emitter = new("SoundSystems") { KeepAcrossScenes = true };
        return SoundBanks.Post(name, _emitter, null);
    }
}
