/*
 * Checks, in a world with one canvas, that colours can be named or written out, and that a style
 * set on a button reaches its sprite, its height and the label below it.
 */
using Engine.Views;

namespace Engine.Tests.Views;

public sealed class ViewTests : IDisposable
{
    private readonly World _world = new(new(1080, 1920));
    private readonly Canvas _canvas = new SceneObject("canvas", typeof(Canvas), typeof(Raycaster)).Get<Canvas>()!;

    public void Dispose() => _world.Dispose();

    [Fact]
    public void StylesTakeFromThoseBeforeTheirDots()
    {
        Assert.Equal(Theme.Color("FFC648"), Theme.Color("gold"));
        Assert.Equal(Color.White.WithAlpha(0.5f), Theme.Color("gold+100/50"));
        var button = Elements.Make(typeof(Button), "PlayButton", _canvas.Transform);
        var label = Elements.New<TextLabel>("Label", button.Transform);
        button.Style("button.danger");
        Assert.Equal((Theme.Sprite("button.danger"), 96f), (((Image)((Button)button).Target!).Sprite, button.Get<LayoutElement>()!.PreferredHeight));
        Assert.Equal((Theme.Size("heading"), Theme.Color("text")), (label.FontSize, label.Color));
        // The label already has a colour from the first style, so the second one must overwrite
        // it.
        button.Style("button.primary");
        Assert.Equal(Theme.Color("goldText"), label.Color);
    }
}
