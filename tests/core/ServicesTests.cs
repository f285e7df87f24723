namespace KalnCore.Tests;

public class ServicesTests
{
    [Fact]
    public void DispatchedJobsRunOnceInOrderAndAFailureCostsNoOther()
    {
        using var log = new RecordedLog();
        var dispatcher = new MainThreadDispatcher();
        var ran = new List<int>();
        dispatcher.Dispatch(() => ran.Add(1));
        dispatcher.Dispatch(() => throw new InvalidOperationException("broken job"));
        dispatcher.Dispatch(null);
        dispatcher.Dispatch(() => dispatcher.Dispatch(() => ran.Add(3)));
        dispatcher.Dispatch(() => ran.Add(2));
        dispatcher.Update();
        Assert.Equal([1, 2], ran);
        Assert.Contains("broken job", Assert.Single(log.Lines));
        dispatcher.Update();
        dispatcher.Update();
        Assert.Equal([1, 2, 3], ran);
    }
}
