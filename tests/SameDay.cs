using System.Runtime.CompilerServices;
using KalnCore;

/// <summary>
/// Tests play on the same Thursday whenever they run: on Sunday evenings the arena pauses, and shops and events change from day to day.
/// </summary>
internal sealed class SameDay : TimeProvider
{
    private static readonly TimeSpan _away = new DateTime(2026, 12, 24, 11, 0, 0, DateTimeKind.Utc) - DateTime.UtcNow;

    [ModuleInitializer]
    internal static void Begin() => TimeManager.Device = new SameDay();

    public override DateTimeOffset GetUtcNow() => base.GetUtcNow() + _away;
}
