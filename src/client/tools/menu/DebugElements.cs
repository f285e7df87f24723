using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>One thing on a panel of the developers' menu. Panels are lists of these; <see cref="DebugElementsListWidget"/> shows them.</summary>
/// <param name="Text">Developers read it in English.</param>
public abstract record DebugElement(string Text)
{
    /// <summary>Begins the name of each control after which the game does not go on as before, for those who try all.</summary>
    public const string Danger = "Danger! ";

    /// <summary>What it is good for, where the name does not tell.</summary>
    public string Note { get; init; } = "";

    /// <summary>The game ends, hangs, forgets, or waits for a person from then on.</summary>
    public bool IsDangerous { get; init; }
}

/// <summary>The name of what follows.</summary>
public sealed record DebugHeading(string Text) : DebugElement(Text);

/// <summary>Something to read, which is looked up again and again.</summary>
public sealed record DebugText(Func<string> Now) : DebugElement("");

/// <summary>Neighbours stand in rows.</summary>
public sealed record DebugButton(string Text, Action OnTap) : DebugElement(Text)
{
    /// <summary>Something is lost for good, so the developer is asked first.</summary>
    public string? Question { get; init; }

    /// <summary>Why it would lead to nothing as things are, which is told instead.</summary>
    public Func<string?>? Obstacle { get; init; }

    /// <summary>There is an obstacle, and it stays until the panel is filled anew.</summary>
    public bool IsOff { get; init; }

    /// <summary>A stray tap would be a pity, but no question is worth it: a second tap does it.</summary>
    public bool NeedsSecondTap { get; init; }

    /// <summary>What it leads to is there already.</summary>
    public bool IsChosen { get; init; }

    /// <summary>Somebody else has named it, however long: it has a line for itself.</summary>
    public bool IsWide { get; init; }
}

/// <summary>Something that is on or off.</summary>
public sealed record DebugToggle(string Text, Func<bool> IsOn, Action<bool> Set) : DebugElement(Text);

/// <summary>A whole number between two others, to be drawn or typed.</summary>
public sealed record DebugNumber(string Text, int Least, int Most, Func<int> Get, Action<int> Set) : DebugElement(Text);

/// <summary>One of several.</summary>
public sealed record DebugChoice(string Text, IReadOnlyList<string> Options, Func<int> Get, Action<int> Set) : DebugElement(Text);

/// <summary>Something to type.</summary>
public sealed record DebugInput(string Text, Func<string> Get, Action<string> Set) : DebugElement(Text)
{
    /// <summary>Nobody can read it over the shoulder.</summary>
    public bool IsSecret { get; init; }
}

/// <summary>Shows elements one below the other, in as many columns as there is room for.</summary>
public sealed class DebugElementsListWidget : Behaviour
{
    private const float ButtonWidth = 290, ToggleWidth = 440, NumberWidth = 150, NumberHeight = 72;

    private MenuSystems _menus = null!;
    private Action _onChanged = null!;

    /// <param name="onChanged">Something else may have to be shown from now on.</param>
    public static DebugElementsListWidget Create(EngineObject parent, MenuSystems? menus, Action onChanged)
    {
        var it = Stack(parent, 12).SceneObject.Add<DebugElementsListWidget>();
        (it._menus, it._onChanged) = (menus!, onChanged);
        return it;
    }

    public void Show(IEnumerable<DebugElement> elements)
    {
        foreach (var child in Transform.ToArray())
        {
            child.SceneObject.SetActive(false);
            Destroy(child.SceneObject);
        }
        (Type? kind, EngineObject place) = (null, this);
        foreach (var element in elements)
        {
            if (element.GetType() != kind) place = element is DebugButton { IsWide: false } ? Grid(this, ButtonWidth, 12) : element is DebugToggle ? Grid(this, ToggleWidth, 12) : this;
            kind = element.GetType();
            Make(element, place);
        }
        Layout.MarkDirty(RectTransform);
    }

    private void Make(DebugElement element, EngineObject place)
    {
        switch (element)
        {
            case DebugHeading: Text(element.Text, "heading", place); break;
            case DebugText text: Text("", "body", place).SceneObject.Add<LiveText>().Now = text.Now; break;
            case DebugButton button:
                ConfirmCheatButton? second = null;
                var made = Act(element.Text, button.IsOff ? "button.off" : button.IsDangerous ? "button.danger" : button.IsChosen ? "button.chosen" : "button", place, () =>
                {
                    if (second != null) second.HandleOnTap();
                    else Press(button);
                });
                // Long names stay readable.
                var words = made.GetInChildren<TextLabel>(inactive: true)[0];
                (words.Wrap, words.Ellipsis) = (!button.IsWide, button.IsWide);
                if (button.NeedsSecondTap) second = ConfirmCheatButton.On(made, words, () => Press(button));
                if (element.IsDangerous) made.SceneObject.Name = DebugElement.Danger + element.Text;
                break;
            case DebugToggle toggle:
                var row = Stack(place, 2, "row");
                var control = Switch(element.Text, row, toggle.IsOn(), isOn =>
                {
                    toggle.Set(isOn);
                    _onChanged();
                });
                if (element.IsDangerous) control.SceneObject.Name = DebugElement.Danger + element.Text;
                if (element.Note != "") Text(element.Note, "caption", row);
                return;
            case DebugNumber number:
                var line = Row(place);
                Text(element.Text, "body", line).Grow();
                var slider = Shape.New<Slider>(element.Text, "slider", line).Grow();
                (slider.Min, slider.Max, slider.Whole) = (number.Least, Math.Max(number.Least, number.Most), true);
                var value = Shape.New<InputField>($"{element.Text}, typed", "input", line).Size(NumberWidth, NumberHeight);
                Tell();
                slider.Changed.Add(to =>
                {
                    number.Set((int)to);
                    Tell();
                });
                value.Ended.Add(typed =>
                {
                    if (int.TryParse(typed, out var to) && to != number.Get()) number.Set(Math.Clamp(to, number.Least, Math.Max(number.Least, number.Most)));
                    Tell();
                });

                void Tell()
                {
                    slider.SetSilently(number.Get());
                    value.SetSilently($"{number.Get()}");
                }
                break;
            case DebugChoice choice:
                var dropdown = DebugDropdownWithText.Create(element.Text, place).Dropdown;
                dropdown.Options.AddRange(choice.Options);
                dropdown.SetSilently(choice.Get());
                dropdown.Changed.Add(to =>
                {
                    choice.Set(to);
                    _onChanged();
                });
                break;
            case DebugInput input:
                var field = Shape.New<InputField>(element.Text, "input", place);
                (field.Placeholder.Text, field.Secret, field.Text) = (input.Text, input.IsSecret, input.Get());
                field.Changed.Add(input.Set);
                break;
        }
        // Several buttons stand above it.
        if (element.Note != "") Text(element is DebugButton ? $"{element.Text}: {element.Note}" : element.Note, "caption", this);
    }

    private void Press(DebugButton button)
    {
        if (button.Obstacle?.Invoke() is { } obstacle) _menus.messagePopup.Get()!.Show(obstacle);
        else if (button.Question is { } question) _menus.messagePopup.Get()!.Show(question, cancel: true, okCallback: Do);
        else Do();

        void Do()
        {
            button.OnTap();
            _onChanged();
        }
    }
}

/// <summary>Does nothing at the first tap but ask for a second one.</summary>
public sealed class ConfirmCheatButton : Behaviour
{
    private TextLabel _text = null!;
    private Action _onConfirmed = null!;
    private string? _buttonText;
    private Routine? _question;

    /// <summary>In real time, however fast the game goes.</summary>
    public float TimeToWaitForConfirmation { get; set; } = 1.5f;
    public string ConfirmationTextToShow { get; set; } = "u sure?";

    public static ConfirmCheatButton On(Button button, TextLabel text, Action onConfirmed)
    {
        var it = button.SceneObject.Add<ConfirmCheatButton>();
        (it._text, it._onConfirmed) = (text, onConfirmed);
        return it;
    }

    public void HandleOnTap()
    {
        if (_buttonText == null)
        {
            _question = Run(Ask());
            return;
        }
        Stop(_question);
        TakeBack();
        _onConfirmed();
    }

    private System.Collections.IEnumerator Ask()
    {
        (_buttonText, _text.Text) = (_text.Text, ConfirmationTextToShow);
        yield return new WaitSeconds(TimeToWaitForConfirmation, realTime: true);
        TakeBack();
    }

    private void TakeBack() => (_text.Text, _buttonText) = (_buttonText!, null);
}

/// <summary>A list to choose from, under its name.</summary>
public sealed class DebugDropdownWithText : Behaviour
{
    public TextLabel Text { get; private set; } = null!;
    public Dropdown Dropdown { get; private set; } = null!;

    public static DebugDropdownWithText Create(string text, EngineObject parent)
    {
        var dropdown = Field<Dropdown>(text, parent);
        var it = dropdown.Transform.Parent!.SceneObject.Add<DebugDropdownWithText>();
        (it.Text, it.Dropdown) = (it.GetInChildren<TextLabel>(inactive: true)[0], dropdown);
        return it;
    }
}

/// <summary>Tells how something is now, also when that changes.</summary>
internal sealed class LiveText : Behaviour
{
    private const float SecondsBetweenLooks = 0.5f;

    private double _lookedAt;

    public Func<string> Now
    {
        private get;
        set
        {
            field = value;
            Look();
        }
    } = null!;

    protected override void OnFrame()
    {
        if (Clock.RealNow > _lookedAt + SecondsBetweenLooks) Look();
    }

    private void Look() => (Get<TextLabel>()!.Text, _lookedAt) = (Now(), Clock.RealNow);
}
