using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class ViewCommandExecutor
{
    /// <summary>Shows the tools that the developer has switched on in the settings.</summary>
    public void ShowDebugElementsIfNecessary()
    {
        if (Globals.Get()?.settings is not { } settings) return;
        if (SetLanguageTextmeshProDropdown.ShouldBeShown(settings)) DebugWidget.Get<SetLanguageTextmeshProDropdown>(menus).Show();
        if (DebugTimeTravelControls.ShouldBeShown(settings)) DebugWidget.Get<DebugTimeTravelControls>(menus).Show();
        if (settings.ShouldShowQuickRestore() && PlayerTemplateService.IsAvailable) DebugWidget.Get<QuickRestoreWidget>(menus).Show();
        if (settings.IsFeatureToggleEnabled(FeatureToggle.MemoryDebugControls)) DebugWidget.Get<DebugGcButton>(menus).Show();
    }
}

/// <summary>A small tool that lies above all pages, below the other tools of its kind.</summary>
public abstract class DebugWidget : Behaviour, IHideable, IShowable, IUnloadable
{
    private const int Order = 950;
    private const float Width = 620;

    protected MenuSystems Menus { get; private set; } = null!;

    /// <summary>Returns the tool, which is made at the first call and removed with the menus.</summary>
    public static T Get<T>(MenuSystems? menus) where T : DebugWidget
    {
        if (SceneObject.FindAll<T>(inactive: true) is [var known, ..]) return known;
        var place = SceneObject.FindAll<Tools>() is [var tools, ..] ? tools : Tools.Create();
        var it = Stack(place, 8, "pill.low").SceneObject.Add<T>();
        it.Menus = menus!;
        it.Build();
        return it;
    }

    public virtual void Show(bool isOn)
    {
        if (isOn) Show();
        else Hide();
    }

    public virtual void Show() => SceneObject.SetActive(true);
    public virtual void Hide() => SceneObject.SetActive(false);
    public bool IsHidden() => !SceneObject.ActiveSelf;

    // The tools are not unloaded when memory is low, as they are needed to test that.
    public HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.No;
    public CanBeUnloaded CanBeUnloaded() => KalnClient.CanBeUnloaded.No_NotImplemented;
    public void Unload() { }
    public string LogHint() => GetType().Name;

    protected abstract void Build();

    protected static TextLabel Words(EngineObject parent) => Shape.New<TextLabel>("Words", "body", parent);

    /// <summary>Adds a button with an English text, which is not translated.</summary>
    protected static TextLabel Press(string text, EngineObject parent, Action onTap)
    {
        var label = Act("", "button", parent, onTap).Grow().GetInChildren<TextLabel>(inactive: true)[0];
        label.Text = text;
        return label;
    }

    private sealed class Tools : Behaviour
    {
        public static Tools Create()
        {
            var layer = Layer("Developers", Order);
            layer.Get<CanvasScaler>()!.WideReference = PageLayout.Wide;
            var stack = At(Stack(layer, 8), Align.MiddleLeft, 0, 0, Width, 0);
            stack.SceneObject.Add<FitContent>().Height = true;
            return stack.SceneObject.Add<Tools>();
        }
    }
}

/// <summary>Switches through all languages, to see the open page in each.</summary>
public sealed class SetLanguageTextmeshProDropdown : DebugWidget
{
    private Dropdown _dropdown = null!;
    private Image _flag = null!;
    private List<SupportedLanguage> _languages = [];

    public static bool ShouldBeShown(Settings settings) => settings.ShouldShowDebugLanguageSwitcher();

    public override void Show()
    {
        base.Show();
        _languages = KalnLocalization.Languages.GetSupportedLanguages();
        KalnViewLogger.Log($"All languages available: {string.Join(", ", _languages.Select(it => it.LanguageCode))}", LogTopic.DebugLanguageSwitcher, LogLevel.Info);
        _dropdown.Options.Clear();
        _dropdown.Options.AddRange(_languages.Select(it => it.LanguageNameInItsOwnLocalFormat ?? it.LanguageCode));
        _dropdown.SetSilently(_languages.FindIndex(it => it.LanguageCode == Terms.Language));
        ShowFlag();
    }

    public override void Hide()
    {
        Get<DebugChangeLanguageButtonsWidget>(Menus).Hide();
        base.Hide();
    }

    public void OnValueChanged(int index)
    {
        if (index < 0 || index >= _languages.Count) return;
        _dropdown.SetSilently(index);
        KalnViewLogger.Log($"Changing language to {_dropdown.Options[index]} ({index})", LogTopic.DebugLanguageSwitcher, LogLevel.Info);
        KalnLocalization.Languages.ChangeLanguage(_languages[index].LanguageCode, ShowFlag);
    }

    private void ShowFlag() => _flag.Sprite = MenuSetup.Current.GetCountryByLanguage(Terms.Language).sprite;

    protected override void Build()
    {
        var row = Row(this, 8);
        _flag = Picture(null, row, Align.MiddleCenter, 0, 0, SandboxLayout.Line * 1.5f, SandboxLayout.Line).Flow().Tap(() =>
        {
            var all = Get<DebugChangeLanguageButtonsWidget>(Menus);
            all.Show(all.IsHidden());
        });
        Press("<", row, () => Turn(-1));
        _dropdown = Shape.New<Dropdown>("Languages", "", row).Grow();
        var size = _dropdown.GetOrAddComponent<LayoutElement>();
        (size.PreferredHeight, size.PreferredWidth) = (SandboxLayout.Line, 300);
        _dropdown.Changed.Add(OnValueChanged);
        Press(">", row, () => Turn(1));
        Press("Picture", row, TakePicture);
    }

    /// <summary>Saves a picture of the page, so that translators see where their texts are.</summary>
    private void TakePicture()
    {
        var path = Path.Combine(KalnCore.PathHelper.GetCacheDataPath(), "screenshots", $"{Terms.Language}-{DateTime.Now:yyyyMMdd-HHmmss}.png");
        KalnCore.QMFileUtil.CreateDirectoryForFile(path);
        File.WriteAllBytes(path, Display.Capture().Encode());
        Menus.viewCommandExecutor.ShowDevInfoNotification(path);
    }

    /// <summary>Changes to another language; after the last one comes the first again.</summary>
    private void Turn(int by)
    {
        if (_languages.Count > 0) OnValueChanged((_dropdown.Index + by + _languages.Count) % _languages.Count);
    }
}

/// <summary>Shows all languages by their flags. A tap on the flag of the current one opens and closes the list.</summary>
public sealed class DebugChangeLanguageButtonsWidget : DebugWidget
{
    private const float FlagWidth = 56, FlagHeight = 40, ButtonWidth = 140;

    private readonly List<Button> _languageButtons = [];
    private ColumnLayout _languageButtonsContainer = null!;

    public override void Show()
    {
        Clear();
        foreach (var code in KalnLocalization.Languages.GetSupportedLanguageCodes())
        {
            var button = Act("", "button", _languageButtonsContainer, () => KalnLocalization.Languages.ChangeLanguage(code, Get<SetLanguageTextmeshProDropdown>(Menus).Show));
            button.GetInChildren<TextLabel>(inactive: true)[0].Text = code;
            Picture(MenuSetup.Current.GetCountryByLanguage(code).sprite, button, Align.MiddleCenter, 0, 0, FlagWidth, FlagHeight).Flow();
            _languageButtons.Add(button);
        }
        base.Show();
    }

    public override void Hide()
    {
        Clear();
        base.Hide();
    }

    protected override void Build()
    {
        _languageButtonsContainer = Grid(this, ButtonWidth, 8);
        SceneObject.SetActive(false);
    }

    private void Clear()
    {
        foreach (var button in _languageButtons) Destroy(button.SceneObject);
        _languageButtons.Clear();
    }
}

/// <summary>Shows how far the game's clock was changed. A tap opens the controls for it.</summary>
public sealed class DebugTimeTravelControls : DebugWidget
{
    private DebugElementsListWidget _controls = null!;

    public static bool ShouldBeShown(Settings settings) => settings.ShouldShowTimeTravelControls();

    public override void Show()
    {
        Menus.Settings.SetShowTimetravelControls(true);
        _controls.SceneObject.SetActive(false);
        base.Show();
    }

    public override void Hide()
    {
        Menus.Settings.SetShowTimetravelControls(false);
        base.Hide();
    }

    protected override void Build()
    {
        DebugTimePanel panel = new() { Menus = Menus };
        DebugLiveEventsList events = new() { Menus = Menus };
        var state = Words(this);
        state.SceneObject.Add<LiveText>().Now = panel.Describe;
        state.Tap(() =>
        {
            // The controls are filled again, as the menu may have changed the clock or days may have passed.
            Fill();
            _controls.SceneObject.SetActive(!_controls.SceneObject.ActiveSelf);
        });
        _controls = DebugElementsListWidget.Create(this, Menus, Fill);
        Fill();

        void Fill() => _controls.Show([new DebugButton("Close", Hide), .. panel.Controls, .. events.NextToChoose]);
    }
}

/// <summary>Saves the player's state on the server, and restores it as often as a test needs it.</summary>
public sealed class QuickRestoreWidget : DebugWidget
{
    private bool _pendingSave, _pendingRestore;

    private GameServices Services => Menus.Campaign.Player.Services;
    private string Template => $"Restore:{Services.GetUserId()}";

    public void HandleOnSave() => (_pendingSave, _state.Text) = (true, "Saving player state");
    public void HandleOnRestore() => (_pendingRestore, _state.Text) = (true, "Restoring player state");

    private TextLabel _state = null!;

    protected override void Build()
    {
        var row = Row(this, 8);
        Press("Save", row, HandleOnSave);
        Press("Restore", row, HandleOnRestore);
        _state = Words(this);
        _state.Text = "The player's state";
    }

    /// <summary>Saving and restoring wait until the server has received all events.</summary>
    protected override void OnFrame()
    {
        if (!_pendingSave && !_pendingRestore || Services.GetGameEventQueueSize() > 0) return;
        if (_pendingRestore)
        {
            _pendingRestore = false;
            PlayerTemplateService.LoadPlayerTemplate(Services.GetUserId(), Template, error =>
            {
                _state.Text = error == null ? "Player state restored" : $"Player state could not be restored: {error.message}";
                if (error != null) return;
                Services.SkipNextDiscrepancyCheck();
                Services.SyncGameState();
            });
        }
        else
        {
            _pendingSave = false;
            PlayerTemplateService.SavePlayerTemplate(
                Services.GetUserId(), Template, "", overwrite: true, error => _state.Text = error == null ? "Player state saved, ready to restore" : $"Player state could not be saved: {error.message}");
        }
    }
}

/// <summary>Shows how the game works with little memory, or with much garbage.</summary>
public sealed class DebugGcButton : DebugWidget
{
    private const int Block = 100 << 20, Megabyte = 1 << 20, ListSize = 32;

    /// <summary>These blocks are kept until the process ends, so that their memory stays in use.</summary>
    private static readonly List<byte[]> _memoryPool = [];

    private int _generateGarbageMB;
    private TextLabel _garbage = null!;

    public override void Show(bool isOn)
    {
        if (isOn) Show();
        else SuperHide();
    }

    /// <summary>Does nothing: the tool has to stay when all others are hidden, as memory is often examined then.</summary>
    public override void Hide() { }
    public void SuperHide() => base.Hide();

    public static void OnButtonPressed() => GC.Collect();

    public static void AllocateManagedMemory()
    {
        var block = new byte[Block];
        // The system only reserves memory that is written to.
        for (var i = 0; i < block.Length; i++) block[i] = (byte)i;
        _memoryPool.Add(block);
    }

    /// <summary>More garbage is produced in each frame.</summary>
    public void IncreaseGarbageGeneration() => Change(1);
    public void DecreaseGarbageGeneration() => Change(-1);

    protected override void Build()
    {
        var row = Row(this, 8);
        Press("Collect", row, OnButtonPressed);
        Press("+100 MB", row, AllocateManagedMemory);
        Press("-", row, DecreaseGarbageGeneration);
        _garbage = Words(row);
        Press("+", row, IncreaseGarbageGeneration);
        Change(0);
    }

    protected override void OnFrame()
    {
        for (var i = _generateGarbageMB * (Megabyte / ListSize); i > 0; i--) _ = new List<int>();
    }

    private void Change(int by)
    {
        _generateGarbageMB = Math.Max(0, _generateGarbageMB + by);
        _garbage.Text = $"{_generateGarbageMB}MB";
    }
}
