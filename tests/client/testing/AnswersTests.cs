namespace KalnClient.Tests;

public class AnswersTests
{
    public interface IService
    {
        Action? Callback { get; set; }
        bool TryGet(out int number, out string text);
        Task WaitAsync();
        Task<bool> AskAsync();
    }

    /// <summary>Whoever awaits an answer or reads a value that nobody has set up goes on with nothing.</summary>
    [Fact]
    public async Task WhatNobodyAnswersIsEmptyButThere()
    {
        var service = Answers.Create<IService>();
        Assert.False(service.TryGet(out var number, out var text));
        Assert.Equal((0, ""), (number, text));
        await service.WaitAsync();
        Assert.False(await service.AskAsync());
        var calls = 0;
        service.Callback = () => calls++;
        service.Callback();
        Assert.Equal(1, calls);
    }
}
