namespace KalnClient;

/// <summary>The empty screen on which tutorials put what they show.</summary>
public sealed class KalnTutorialHud : Screen
{
    public override bool IsHidden() => false;
    protected override void HideInternal() { }
    protected override void OnCreated() => BuildCanvas(sortingOrder: 20);
}
