/*
 * Checks how DependencyInjector fills the fields marked Inject: with shared instances, with a
 * replacement, and when a constructor throws or needs itself. The components sit in a static
 * dictionary, so each test copies it at the start and Dispose puts the copy back; otherwise a
 * replaced Line would reach other tests.
 */
namespace KalnClient.Tests;

public sealed class DependencyInjectorTests : IDisposable
{
    private readonly Dictionary<Type, object> _before = new(DependencyInjector.components);

    public void Dispose() => DependencyInjector.Restore(_before);

    [Fact]
    public void AllShareWhatATestPutsIn()
    {
        Page first = new(), second = new();
        DependencyInjector.Inject(first);
        DependencyInjector.Inject(second);
        Assert.Same(first.Line, second.Line);
        Assert.NotNull(first.Own);
        Line other = new BetterLine();
        // The replacement reaches the Service held as a component, but not the page, which was
        // only injected into. Better is declared as object, so it must not receive the new Line
        // although that would fit.
        DependencyInjector.ReplaceComponent(other);
        Assert.Same(other, ((Service)DependencyInjector.components[typeof(Service)]).Line);
        Assert.NotSame(other, first.Line);
        Assert.IsNotType<BetterLine>(((Service)DependencyInjector.components[typeof(Service)]).Better);
    }

    [Fact]
    public void WhatCannotBeMadeSaysWhyEachTime()
    {
        // The second round shows that a failed construction leaves nothing behind that changes the
        // error.
        for (var i = 0; i < 2; i++) Assert.Equal("no line", Assert.Throws<IOException>(() => DependencyInjector.Inject(new NeedsBroken())).Message);
        Assert.StartsWith("Cyclic dependency detected in ", Assert.Throws<InvalidOperationException>(() => DependencyInjector.Inject(new Hen())).Message, StringComparison.Ordinal);
    }

    private class Line;
    private sealed class BetterLine : Line;

    private sealed class Service
    {
        [Inject] public Line Line = null!;
        [Inject] public object Better = null!;

        public Service() => DependencyInjector.Inject(this);
    }

    private class BasePage
    {
        [Inject] public Line Line = null!;
    }

    private sealed class Page : BasePage
    {
        [Inject] public Service Own = null!;
    }

    private sealed class Broken
    {
        public Broken() => throw new IOException("no line");
    }

    private sealed class NeedsBroken
    {
        [Inject] public Broken Own = null!;
    }

    private sealed class Hen
    {
        [Inject] public Egg Own = null!;

        /// <summary>
        /// Needs an Egg, whose constructor needs a Hen again, which closes the cycle.
        /// </summary>
        public Hen() => DependencyInjector.Inject(this);
    }

    private sealed class Egg
    {
        [Inject] public Hen Own = null!;

        public Egg() => DependencyInjector.Inject(this);
    }
}
