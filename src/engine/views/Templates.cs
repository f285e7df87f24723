namespace Engine.Views;

/// <summary>Views built on first use and then kept, since widget pools are keyed by them.</summary>
public static class Templates
{
    public static T Get<T>(string variant = "") where T : Component => throw Missing.Member();
    public static event Action<Component> Built { add => throw Missing.Member(); remove => throw Missing.Member(); }
}
