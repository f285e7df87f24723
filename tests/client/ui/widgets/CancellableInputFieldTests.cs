/*
 * Checks that CancellableInputField holds a confirmed text back for a moment before its delegate
 * hears of it, and that a selection is told once. The test class is itself the delegate and writes
 * each call into _told, which the tests compare after stepping the world.
 */
using Engine;
using Engine.Views;

namespace KalnClient.Tests;

public sealed class CancellableInputFieldTests : IDisposable, CancellableInputFieldDelegate
{
    private readonly World _world = new(new(540, 960));
    private readonly List<string> _told = [];

    public void Dispose() => _world.Dispose();

    void CancellableInputFieldDelegate.HandleOnConfirmedInputFieldText(string text) => _told.Add($"sent {text}");
    void CancellableInputFieldDelegate.HandleOnInputFieldSelected(string text) => _told.Add($"selected {text}");

    [Theory]
    [InlineData("", "sent Hello", false), InlineData("stays", "sent Hello", true), InlineData("taken back", "", true), InlineData("twice", "sent Hello", false), InlineData("page closes", "", false)]
    [InlineData("left", "", false), InlineData("pasted from elsewhere", "sent Hello\nagain", false)]
    public void ASentTextCanBeTakenBackForAMoment(string what, string expected, bool isOpen)
    {
        var field = Shape.New<CancellableInputField>("Field", "input", Pieces.Layer("Page"));
        field.SetDelegate(this);
        field.SetDeactivateAfterConfirm(what != "stays");
        // A vertical tab in the field has to reach the delegate as a newline.
        field.Text = what == "pasted from elsewhere" ? "Hello\vagain" : "Hello";
        field.Activate();
        Press();
        // Enter alone tells nothing yet; this gap is what the cases below make use of.
        Assert.Empty(_told);
        if (what == "taken back") field.CancelConfirmation();
        if (what == "left") field.Deactivate();
        // A second confirmation during the wait neither sends twice nor replaces the text: "Hello"
        // still arrives, not "Hello again".
        if (what == "twice")
        {
            field.Text = "Hello again";
            field.StartConfirmation();
        }
        if (what == "page closes")
        {
            field.SceneObject.SetActive(false);
            // The step lets the field notice that it was off before it comes back.
            _world.Step();
            field.SceneObject.SetActive(true);
        }
        for (var i = 0; i < 3; i++) _world.Step();
        Assert.Equal((expected, isOpen), (string.Join(", ", _told), field.Focused));
    }

    [Fact]
    public void ASelectionIsToldWhenItBegins()
    {
        var field = Shape.New<CancellableInputField>("Field", "input", Pieces.Layer("Page"));
        field.SetDelegate(this);
        field.Text = "one two";
        (field.Caret, field.SelectionStart) = (3, 0);
        _world.Step();
        // The selection shrinks from "one" to "ne", which must not be told again.
        field.SelectionStart = 1;
        _world.Step();
        Assert.Equal(["selected one"], _told);
    }

    private void Press()
    {
        Devices.Simulate(Key.Enter, true);
        _world.Step();
        // No step follows the release, so the caller sees the field as the press left it.
        Devices.Simulate(Key.Enter, false);
    }
}
